let seconds = 0
let shownSince: number | undefined

/** Adds up the seconds that the app spends in the foreground. Both may be called twice in a row. */
export function onOnlineTime(): void {
  shownSince ??= Date.now()
}
export function offOnlineTime(): void {
  seconds = onlineSeconds()
  shownSince = undefined
}
function onlineSeconds(): number {
  return seconds + (shownSince === undefined ? 0 : (Date.now() - shownSince) / 1000)
}
