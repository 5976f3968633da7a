/** A rest of time as texts. `ms` are tenths of a second. */
export interface CountdownTime {
  d: string
  h: string
  m: string
  s: string
  ms: string
}

const padded = (value: number) => String(Math.floor(value)).padStart(2, '0')

/** Without `showDays` every day counts as 24 more hours. Dashes for a time that can't be read. */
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
