/** Returns an id that nobody can guess. `crypto.randomUUID` isn't used, since browsers offer it only on secure pages. */
export const randomId = (): string => crypto.getRandomValues(new Uint32Array(4)).join('-')
