/**
 * Whether a name in the list of regions is that of a real place. Names such as "市辖区" only group the districts that a
 * city or province runs itself.
 */
export const isRealPlaceName = (name?: string) => !!name && !/^(?:市辖区|县|(?:省|自治区)直辖.*)$/.test(name)

/**
 * Joins the names of a province, a city and a district. A city such as Shanghai is its own province, but is named only
 * once.
 */
export const areaName = (names: (string | undefined)[], between = '') =>
  [...new Set(names)].filter(isRealPlaceName).join(between)
