type Box = Pick<HTMLElement, 'offsetTop' | 'offsetLeft' | 'offsetWidth' | 'offsetHeight'>

/**
 * Returns the number of boxes that stay visible when a group is folded to its first `rowCount` rows, and the position
 * of the arrow button that unfolds the group.
 * Returns `undefined` if all boxes fit. Without `arrow`, no room is kept for the arrow button.
 */
export function foldRows(boxes: readonly Box[], rowCount: number, width: number, arrow = { width: 0, gap: 0 }) {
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
