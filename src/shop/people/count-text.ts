/** Returns a number as text. An unknown number becomes "--", a number above 9999 becomes "9999+". */
export const countText = (count?: number | string | null) =>
  count == null ? '--' : Number(count) > 9999 ? '9999+' : String(count)
