/** How many there may be at most. A word in the place of the number, such as "充足", is no limit, and neither is nothing. */
export const asLimit = (most?: number | null): number => (Number.isFinite(most) ? most! : Infinity)
