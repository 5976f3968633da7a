/**
 * Keeps the screen on until the returned function is called. Older phones can't do this, but keep their screen on while
 * a video plays.
 */
export function keepScreenOn(): () => void {
  const lock = navigator.wakeLock?.request('screen').catch(() => undefined)
  return () => void lock?.then((granted) => granted?.release())
}
