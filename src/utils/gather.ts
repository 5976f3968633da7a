import { pause } from './pause'

/**
 * Asks for single pages at once, and for pages that follow one another quickly together, as a fling brings them: each
 * question costs the phone a part of a frame.
 */
export function gather<Row>(ask: (rows: Row[]) => Promise<void>, gap = 600): (rows: readonly Row[]) => Promise<void> {
  let askedAt = -gap
  let next: { rows: Row[]; answer: Promise<void> } | undefined

  return (rows) => {
    if (next) {
      next.rows.push(...rows)
      return next.answer
    }
    const batch = [...rows]
    const start = () => {
      next = undefined
      askedAt = performance.now()
      return ask(batch)
    }
    const rest = askedAt + gap - performance.now()
    if (rest <= 0) return start()
    next = { rows: batch, answer: pause(rest).then(start) }
    return next.answer
  }
}
