/**
 * Returns a function that sends a request only once, and then returns the same result again. After a failure, the next
 * call repeats the request.
 */
export function loadOnce<T>(ask: () => Promise<T>): () => Promise<T> {
  let answer: Promise<T> | undefined
  return () =>
    (answer ??= ask().catch((error) => {
      answer = undefined
      throw error
    }))
}

/**
 * Returns a function that sends a request once for each `given`, and then returns the same result again. After a
 * failure, the next call repeats the request. Values of `given` are compared as texts, so all plain objects count as
 * the same.
 */
export function loadOnceForEach<Given, T>(ask: (given: Given) => Promise<T>): (given: Given) => Promise<T> {
  const questions = new Map<string, () => Promise<T>>()
  return (given) => {
    const key = String(given)
    const question = questions.get(key) ?? loadOnce(() => ask(given))
    questions.set(key, question)
    return question()
  }
}
