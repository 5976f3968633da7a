/** One service writes an id as text, another as number, and what there is none of as null or not at all. */
export const sameId = (one: unknown, other: unknown) => String(one ?? '') === String(other ?? '')

export const hasId = (ids: readonly unknown[], id: unknown) => ids.some((one) => sameId(one, id))
