/**
 * Returns a number between 0 and 1 that looks random, but is always the same for the same keys. This makes the demo
 * data alike at every start.
 */
export function seededRandom(...keys: (string | number)[]): number {
  let hash = 2166136261
  for (const character of keys.join('|')) hash = Math.imul(hash ^ character.codePointAt(0)!, 16777619)
  hash = Math.imul(hash ^ (hash >>> 15), 2246822507)
  hash = Math.imul(hash ^ (hash >>> 13), 3266489909)
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32
}

export const seededPick = <T>(list: readonly T[], ...keys: (string | number)[]): T =>
  list[Math.floor(seededRandom(...keys) * list.length)]

/** Returns a whole number from `from` to `to`, both included. It is always the same for the same keys. */
export const seededInteger = (from: number, to: number, ...keys: (string | number)[]) =>
  from + Math.floor(seededRandom(...keys) * (to - from + 1))
