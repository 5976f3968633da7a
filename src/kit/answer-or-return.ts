/**
 * Returns the result of something that the phone shows over the app, such as its contacts. Some phones report nothing
 * when the shopper closes it. So the result is `undefined` if none has come 1 second after the app is visible again, or
 * when the shopper touches the app.
 */
export function resultUnlessClosed<Answer>(result: Promise<Answer>): Promise<Answer | undefined> {
  const start = performance.now()
  const listening = new AbortController()
  const { signal } = listening
  let timer: ReturnType<typeof setTimeout>
  const isBack = new Promise<undefined>((resolve) => {
    const end = () => resolve(undefined)
    // Ignores touches in the first second: the phone may not have covered the page yet, and impatient shoppers tap
    // again.
    const touch = () => performance.now() - start > 1000 && end()
    addEventListener('pointerdown', touch, { signal, capture: true })
    const look = () => {
      clearTimeout(timer)
      if (document.visibilityState === 'visible') timer = setTimeout(end, 1000) // the result may come a little later
    }
    document.addEventListener('visibilitychange', look, { signal })
  })
  return Promise.race([result, isBack]).finally(() => {
    clearTimeout(timer)
    listening.abort()
  })
}
