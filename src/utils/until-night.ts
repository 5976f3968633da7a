/** A date alone, as the end of something, lasts until its day is over. */
export const untilNight = <End>(end: End) =>
  typeof end === 'string' ? end.replace(/^\d{4}\D\d{1,2}\D\d{1,2}$/, '$& 23:59:59') : end
