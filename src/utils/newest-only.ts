/**
 * Questions that overtake each other, of which only the newest counts:
 *
 *   const isNewest = begin()
 *   const { data } = await ask()
 *   if (isNewest()) list.value = data
 *
 * Where any answer for the same place will do, `begin(place)` says so: only a question for another one overtakes it.
 */
export function newestOnly() {
  let newest: unknown
  return function begin(subject: unknown = {}) {
    newest = subject
    return () => newest === subject
  }
}
