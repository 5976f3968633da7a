/** Under these names a region list keeps the districts that a province runs itself. Nobody else calls a place so. */
export const isRealName = (name?: string) => !!name && !/^(?:市辖区|县|(?:省|自治区)直辖.*)$/.test(name)

/** Province, city, district. A city such as Shanghai is its own province, and named once. */
export const areaName = (names: (string | undefined)[], between = '') =>
  [...new Set(names)].filter(isRealName).join(between)
