/** Returns a number as text: "--" if it is unknown, "9999+" if it is higher than 9999. */
export const countText = (count?: number | string | null) =>
  count == null ? '--' : Number(count) > 9999 ? '9999+' : String(count)
