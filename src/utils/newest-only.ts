/**
 * Lets only the newest of several requests count, since an older response may arrive later:
 *
 *   const beginRequest = newestOnly()
 *   …
 *   const isNewest = beginRequest()
 *   const { data } = await loadStores()
 *   if (isNewest()) list.value = data
 *
 * If several requests ask for the same thing, all their responses can count. Pass a text or number that names this
 * thing, as in `beginRequest(cityCode)`. An older response is then ignored only if a request for another city has
 * followed.
 */
export function newestOnly() {
  let newest: unknown
  return function beginRequest(subject: unknown = {}) {
    newest = subject
    return () => newest === subject
  }
}
