/** Adds the time 23:59:59 to a date without a time. A limit such as "2026-05-01" includes that whole day. */
export const toEndOfDay = <End>(end: End) =>
  typeof end === 'string' ? end.replace(/^\d{4}\D\d{1,2}\D\d{1,2}$/, '$& 23:59:59') : end
