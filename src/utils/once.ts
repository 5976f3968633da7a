/** Asks once, and again after a failure. */
export function once<T>(ask: () => Promise<T>): () => Promise<T> {
  let answer: Promise<T> | undefined
  return () =>
    (answer ??= ask().catch((error) => {
      answer = undefined
      throw error
    }))
}

/** The same for each thing that is asked about. */
export function onceForEach<Given, T>(ask: (given: Given) => Promise<T>): (given: Given) => Promise<T> {
  const questions = new Map<string, () => Promise<T>>()
  return (given) => {
    const key = String(given)
    const question = questions.get(key) ?? once(() => ask(given))
    questions.set(key, question)
    return question()
  }
}
