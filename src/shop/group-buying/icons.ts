const addresses = import.meta.glob<string>('../../assets/group-buying/*.svg', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/**
 * Returns the address of an icon of group buying. Needed for components that accept icons as addresses only, as the
 * retailer's settings contain them.
 */
export const groupIcon = (name: string) => addresses[`../../assets/group-buying/${name}.svg`]
