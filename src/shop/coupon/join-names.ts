/** Returns several names as one text. Some services already send one text. */
export const joinNames = (names?: readonly string[] | string): string => [names ?? []].flat().join(',')
