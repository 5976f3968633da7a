/**
 * Whether two ids are the same. Some services send an id as a text, others as a number. A missing id may be null, an
 * empty text or `undefined`.
 */
export const sameId = (one: unknown, other: unknown) => String(one ?? '') === String(other ?? '')

export const hasId = (ids: readonly unknown[], id: unknown) => ids.some((one) => sameId(one, id))
