import type { InjectionKey } from 'vue'

/** Provided for a list that takes the place of one with the same items: it must not be seen to build up. */
export const wasInSight: InjectionKey<boolean> = Symbol('wasInSight')

/** How high items have been drawn, for the next list that shows them. */
export const seenHeights = new WeakMap<object, number>()

export interface Row {
  key: unknown
  index: number
  column: number
  /** In px from the top of the list. */
  top: number
  /** The lowest end of this row and all before it. Only ever grows along the list. */
  reach: number
  /** Measured once the row has been drawn. */
  height?: number
  /** It was measured where it stands, so it stays in its column. */
  isSettled?: boolean
  /** It came during a rush, and only its glimpse is drawn. */
  isGlimpse?: boolean
}

/** One row for each item; an item that was there before keeps its height. */
export function listRows(items: readonly object[], valueKey: string, before: readonly Row[]): Row[] {
  const known = new Map(before.map((row) => [row.key, row]))
  const taken = new Set<unknown>()
  return items.map((item, index) => {
    const own = (item as Record<string, unknown>)[valueKey]
    const key = own == null || own === '' || taken.has(own) ? `#${index}` : own
    taken.add(key)
    const old = known.get(key)
    return old?.index === index ? old : { key, index, height: old?.height, column: 0, top: 0, reach: 0 }
  })
}

/** Gives each row to the column that is the shortest so far, the leftmost of equals. Answers with the list's height. */
export function placeRows(rows: readonly Row[], columns: number, usualHeight: number): number {
  const bottoms = Array.from({ length: columns }, () => 0)
  let reach = 0
  for (const row of rows) {
    if (!row.isSettled) row.column = bottoms.indexOf(Math.min(...bottoms))
    row.isSettled = row.height !== undefined
    row.top = bottoms[row.column]
    bottoms[row.column] += row.height ?? usualHeight
    row.reach = reach = Math.max(reach, bottoms[row.column])
  }
  return reach
}

/** The index of the first row for which the test holds, as it does for all after it; the list's length for none. */
export function findFirst(rows: readonly Row[], test: (row: Row) => boolean): number {
  let from = 0
  let to = rows.length
  while (from < to) {
    const middle = (from + to) >> 1
    if (test(rows[middle])) to = middle
    else from = middle + 1
  }
  return from
}
