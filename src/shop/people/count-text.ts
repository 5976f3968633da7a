/** How many of something a member has; "--" until it is known. */
export const countText = (count?: number | null) => (count == null ? '--' : count > 9999 ? '9999+' : String(count))
