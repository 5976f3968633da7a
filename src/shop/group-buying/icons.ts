const iconUrls = import.meta.glob<string>('../../assets/group-buying/*.svg', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/**
 * Returns the address of an icon for the pages with neighbours' purchases. The tab bar and the cards on "我的" accept
 * icons only as addresses, since they usually show those from the retailer's settings.
 */
export const neighbourPurchaseIconUrl = (name: string) => iconUrls[`../../assets/group-buying/${name}.svg`]
