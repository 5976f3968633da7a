/**
 * Returns the largest possible quantity. Returns `Infinity` if the number is missing, or if the server sends a text
 * such as "充足" in its place, since there is no limit then.
 */
export const limitOrInfinity = (most?: number | null): number => (Number.isFinite(most) ? most! : Infinity)
