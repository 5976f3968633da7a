/** The screen stays on until the returned function is called. Older phones do it by themselves while a film plays. */
export function keepAwake(): () => void {
  const lock = navigator.wakeLock?.request('screen').catch(() => undefined)
  return () => void lock?.then((held) => held?.release())
}
