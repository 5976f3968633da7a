let ahead = 0

/** Phones may be minutes off. Every answer of the back end tells the right time. */
export function heedServerClock(header: Record<string, string>): void {
  const name = Object.keys(header).find((key) => key.toLowerCase() === 'date')
  const time = name ? Date.parse(header[name]!) : NaN
  if (time) ahead = time - Date.now()
}

export const serverNow = (): number => Date.now() + ahead
