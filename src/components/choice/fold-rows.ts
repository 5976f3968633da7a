type Box = Pick<HTMLElement, 'offsetTop' | 'offsetLeft' | 'offsetWidth' | 'offsetHeight'>

/**
 * How many boxes stay when only the first rows show, and where the arrow that opens the rest stands.
 * Nothing when all of them fit. Without an arrow the rest can't be opened.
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
