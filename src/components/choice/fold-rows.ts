type Box = Pick<HTMLElement, 'offsetTop' | 'offsetLeft' | 'offsetWidth' | 'offsetHeight'>

/**
 * Folds a group of choices to its first `rowCount` rows. Returns the number of choices that stay visible, the position
 * of the arrow button that unfolds the group, and the height of the rows. Returns `undefined` if all choices fit into
 * the rows.
 */
export function calculateFold(boxes: readonly Box[], rowCount: number, width: number, arrow = { width: 0, gap: 0 }) {
  const rowTops = [...new Set(boxes.map((box) => box.offsetTop))]
  const firstFolded = boxes.findIndex((box) => box.offsetTop === rowTops[rowCount])
  const last = boxes[firstFolded - 1]
  if (!last) return
  const end = last.offsetLeft + last.offsetWidth
  const isInTheWay = end + arrow.gap + arrow.width > width
  return {
    count: isInTheWay ? firstFolded - 1 : firstFolded,
    left: isInTheWay ? last.offsetLeft : end + arrow.gap,
    top: last.offsetTop,
    height: last.offsetTop + last.offsetHeight,
  }
}
