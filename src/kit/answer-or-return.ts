/**
 * Some parts of a phone say nothing when the shopper just closes them. Whoever sees the app again, or touches it, has done
 * so: then there is no answer.
 */
export function answerOrReturn<Answer>(answer: Promise<Answer>): Promise<Answer | undefined> {
  const start = performance.now()
  const listening = new AbortController()
  const { signal } = listening
  let timer: ReturnType<typeof setTimeout>
  const isBack = new Promise<undefined>((resolve) => {
    const end = () => resolve(undefined)
    // Until the page is covered, an impatient finger still reaches it.
    const touch = () => performance.now() - start > 1000 && end()
    addEventListener('pointerdown', touch, { signal, capture: true })
    const look = () => {
      clearTimeout(timer)
      if (document.visibilityState === 'visible') timer = setTimeout(end, 1000) // the answer may come a little later
    }
    document.addEventListener('visibilitychange', look, { signal })
  })
  return Promise.race([answer, isBack]).finally(() => {
    clearTimeout(timer)
    listening.abort()
  })
}
