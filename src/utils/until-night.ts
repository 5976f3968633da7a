/**
 * Adds the time 23:59:59 to a date without a time. An offer that ends on a certain date lasts until the end of that
 * day.
 */
export const untilNight = <End>(end: End) =>
  typeof end === 'string' ? end.replace(/^\d{4}\D\d{1,2}\D\d{1,2}$/, '$& 23:59:59') : end
