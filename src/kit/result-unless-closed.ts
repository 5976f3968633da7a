/**
 * Returns the result of something that the phone shows over the app, such as the list of contacts. Some phones report
 * nothing when the shopper closes this list. The result is then `undefined`, 1 second after the app is visible again or
 * when the shopper touches it. With `mayComeLate`, only a touch ends the wait.
 */
export function resultUnlessClosed<Answer>(result: Promise<Answer>, mayComeLate = false): Promise<Answer | undefined> {
  const start = performance.now()
  const listening = new AbortController()
  const { signal } = listening
  let timer: ReturnType<typeof setTimeout>
  const returned = new Promise<undefined>((resolve) => {
    const giveUp = () => resolve(undefined)
    // Ignores touches in the first second: the phone may not have covered the page yet, and impatient shoppers tap
    // again.
    const giveUpOnTouch = () => performance.now() - start > 1000 && giveUp()
    addEventListener('pointerdown', giveUpOnTouch, { signal, capture: true })
    const giveUpSoonIfVisible = () => {
      clearTimeout(timer)
      if (document.visibilityState === 'visible') timer = setTimeout(giveUp, 1000) // the result may come a little later
    }
    if (!mayComeLate) document.addEventListener('visibilitychange', giveUpSoonIfVisible, { signal })
  })
  return Promise.race([result, returned]).finally(() => {
    clearTimeout(timer)
    listening.abort()
  })
}
