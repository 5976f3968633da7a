/** Province, city, district. A city such as Shanghai is its own province, and named once. */
export const areaName = (names: (string | undefined)[], between = '') =>
  [...new Set(names)].filter(Boolean).join(between)
