/** Asks once, and again after a failure. */
export function once<T>(ask: () => Promise<T>): () => Promise<T> {
  let answer: Promise<T> | undefined
  return () =>
    (answer ??= ask().catch((error) => {
      answer = undefined
      throw error
    }))
}
