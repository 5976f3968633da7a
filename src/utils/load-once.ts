/**
 * Returns a function that sends a request only once, and then returns the same result again. After a failure, the next
 * call repeats the request.
 */
export function loadOnce<T>(load: () => Promise<T>): () => Promise<T> {
  let result: Promise<T> | undefined
  return () =>
    (result ??= load().catch((error) => {
      result = undefined
      throw error
    }))
}

/**
 * Returns a function that sends a request once for each `given`, and then returns the same result again. After a
 * failure, the next call repeats the request. Values of `given` are compared as texts, so all plain objects count as
 * the same.
 */
export function loadOnceForEach<Given, T>(load: (given: Given) => Promise<T>): (given: Given) => Promise<T> {
  const loaders = new Map<string, () => Promise<T>>()
  return (given) => {
    const key = String(given)
    const loadGiven = loaders.get(key) ?? loadOnce(() => load(given))
    loaders.set(key, loadGiven)
    return loadGiven()
  }
}
