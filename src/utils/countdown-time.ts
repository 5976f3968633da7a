/** Remaining time as texts, such as "05" for 5 minutes. */
export interface CountdownTime {
  d: string
  h: string
  m: string
  s: string
  /** Tenths of a second, not milliseconds. */
  ms: string
}

const padded = (value: number) => String(Math.floor(value)).padStart(2, '0')

/**
 * Splits the remaining time, given in ms, into days, hours, minutes and seconds. Without `showDays`, each day counts as
 * 24 more hours. If the time is `NaN`, all parts are dashes.
 */
export function countdownTime(rest: number, showDays: boolean): CountdownTime {
  if (Number.isNaN(rest)) return { d: '-', h: '--', m: '--', s: '--', ms: '-' }
  const hours = rest / 3_600_000
  return {
    d: showDays ? String(Math.floor(hours / 24)) : '0',
    h: padded(showDays ? hours % 24 : hours),
    m: padded((rest / 60_000) % 60),
    s: padded((rest / 1000) % 60),
    ms: String(Math.floor((rest % 1000) / 100)),
  }
}
