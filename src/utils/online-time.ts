let seconds = 0
let shownSince: number | undefined

/**
 * Starts to count the seconds that the app spends in the foreground. A second call changes nothing. No code reads the
 * count yet.
 */
export function onOnlineTime(): void {
  shownSince ??= Date.now()
}
/** Stops the count until the next `onOnlineTime`. A second call changes nothing. */
export function offOnlineTime(): void {
  seconds = onlineSeconds()
  shownSince = undefined
}
function onlineSeconds(): number {
  return seconds + (shownSince === undefined ? 0 : (Date.now() - shownSince) / 1000)
}
