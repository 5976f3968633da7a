/** Returns several names as one text. Some services send a list of names, others a finished text. */
export const joinNames = (names?: readonly string[] | string): string => [names ?? []].flat().join(',')
