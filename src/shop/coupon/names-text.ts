/** Some services write several names as a list, others as one text. */
export const namesText = (names?: readonly string[] | string): string => [names ?? []].flat().join(',')
