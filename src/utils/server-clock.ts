let ahead: number | undefined

/**
 * Notes the server's time from the headers of a response, since a phone's clock may be wrong by minutes. A header is
 * late by the time that the response was on its way, so the time that is furthest ahead is the most exact. But if a new
 * time is more than 5 seconds behind the noted one, somebody has set a clock, and the new time counts.
 */
export function syncWithServerClock(header: Record<string, string>): void {
  const name = Object.keys(header).find((key) => key.toLowerCase() === 'date')
  const time = name ? Date.parse(header[name]) : NaN
  if (!time) return
  const difference = time - Date.now()
  if (ahead === undefined || difference > ahead || difference < ahead - 5000) ahead = difference
}

export const serverNow = (): number => Date.now() + (ahead ?? 0)
