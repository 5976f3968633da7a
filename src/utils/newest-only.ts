/**
 * Questions that overtake each other, of which only the newest counts:
 *
 *   const isNewest = begin()
 *   const { data } = await ask()
 *   if (isNewest()) list.value = data
 */
export function newestOnly() {
  let newest = 0
  return function begin() {
    const mine = ++newest
    return () => mine === newest
  }
}
