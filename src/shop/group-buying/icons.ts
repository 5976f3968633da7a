const iconUrls = import.meta.glob<string>('../../assets/group-buying/*.svg', {
  eager: true,
  query: '?url&no-inline',
  import: 'default',
})

/**
 * Returns the url of an icon for the pages with neighbours' purchases. The tab bar and the cards on "我的" accept icons
 * only as urls, since they usually show icons from the retailer's settings.
 */
export const neighbourPurchaseIconUrl = (name: string) => iconUrls[`../../assets/group-buying/${name}.svg`]
