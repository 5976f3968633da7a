const addresses = import.meta.glob<string>('../../assets/group-buying/*.svg', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/** For parts that take pictures as the retailer's settings name them. */
export const groupIcon = (name: string) => addresses[`../../assets/group-buying/${name}.svg`]
