/**
 * Returns the largest quantity that is possible. There is no limit if the number is missing, or if the server sends a
 * text such as "充足" in its place.
 */
export const limitOrInfinity = (most?: number | null): number => (Number.isFinite(most) ? most! : Infinity)
