let ahead: number | undefined

/**
 * Phones may be minutes off. Every answer of the back end tells the right time, in whole seconds and as old as its way
 * was long: the latest that was told is the nearest. Much earlier ones mean that a clock has been set.
 */
export function heedServerClock(header: Record<string, string>): void {
  const name = Object.keys(header).find((key) => key.toLowerCase() === 'date')
  const time = name ? Date.parse(header[name]) : NaN
  if (!time) return
  const told = time - Date.now()
  if (ahead === undefined || told > ahead || told < ahead - 5000) ahead = told
}

export const serverNow = (): number => Date.now() + (ahead ?? 0)
