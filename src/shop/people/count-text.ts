/** How many of something a member has; "--" until it is known. */
export const countText = (count?: number | string | null) =>
  count == null ? '--' : Number(count) > 9999 ? '9999+' : String(count)
