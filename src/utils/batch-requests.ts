import { pause } from './pause'

/**
 * Combines requests for the rows of a list. If several pages of the list follow each other within `gap` ms, as in a
 * quick scroll, their rows are requested together. This keeps the scrolling smooth, since each request costs the phone
 * a part of a frame.
 */
export function batchRequests<Row>(
  sendRows: (rows: Row[]) => Promise<void>,
  gap = 600,
): (rows: readonly Row[]) => Promise<void> {
  let sentAt = -gap
  let next: { rows: Row[]; answer: Promise<void> } | undefined

  return (rows) => {
    if (next) {
      next.rows.push(...rows)
      return next.answer
    }
    const batch = [...rows]
    const sendBatch = () => {
      next = undefined
      sentAt = performance.now()
      return sendRows(batch)
    }
    const rest = sentAt + gap - performance.now()
    if (rest <= 0) return sendBatch()
    next = { rows: batch, answer: pause(rest).then(sendBatch) }
    return next.answer
  }
}
