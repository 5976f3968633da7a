/**
 * Lets only the newest of several requests count, since an older response may arrive later:
 *
 *   const isNewest = begin()
 *   const { data } = await ask()
 *   if (isNewest()) list.value = data
 *
 * If any response about the same thing is good enough, name that thing, as in `begin(place)`. Only a request about
 * something else then makes the older one outdated.
 */
export function newestOnly() {
  let newest: unknown
  return function begin(subject: unknown = {}) {
    newest = subject
    return () => newest === subject
  }
}
