/** Returns several names as one text. Some services send a list of names, others send one text with all names. */
export const joinNames = (names?: readonly string[] | string): string => [names ?? []].flat().join(',')
