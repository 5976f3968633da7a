import type { InjectionKey } from 'vue'
import type { Rush } from './use-rush'

/** Provided for a list that takes the place of one with the same items: it must not be seen to build up. */
export const wasInSight: InjectionKey<boolean> = Symbol('wasInSight')

/** What the screen shows, in px from a list's or a row's top, and whether it moves down. */
export interface Screen {
  top: number
  bottom: number
  goesDown: boolean
}

/** In px, of a row that hasn't been drawn yet: as high as those that have been, of the list that has drawn the most. */
export interface Guess {
  height: number
  rows: number
}

/** What a list hears of the one in whose row it stands: they move, hurry and guess as one. */
export interface AroundList {
  screen: () => Screen
  hasMoved: () => boolean
  rush: Rush
  /** Shared by the lists in all rows. */
  guess: Guess
  /** Told at once: an observer would tell it a frame later, and the rows beneath would be seen to jump. */
  grow: (way: number) => void
}
export const aroundList: InjectionKey<AroundList> = Symbol('aroundList')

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
  /** Its likely share of height, where the others have 1. */
  size: number
  /** Measured once the row has been drawn. */
  height?: number
  /** It was measured where it stands, so it stays in its column. */
  isSettled?: boolean
  /** It came during a rush, and only its glimpse is drawn. */
  isGlimpse?: boolean
}

/** One row for each item; an item that was there before keeps its height. */
export function listRows<Item extends object>(
  items: readonly Item[],
  valueKey: string,
  before: readonly Row[],
  sizeOf: (item: Item) => number = () => 1,
): Row[] {
  const known = new Map(before.map((row) => [row.key, row]))
  const taken = new Set<unknown>()
  return items.map((item, index) => {
    const own = (item as Record<string, unknown>)[valueKey]
    const key = own == null || own === '' || taken.has(own) ? `#${index}` : own
    taken.add(key)
    const old = known.get(key)
    const row = old?.index === index ? old : { key, index, height: old?.height, column: 0, top: 0, reach: 0, size: 1 }
    row.size = sizeOf(item)
    return row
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
    bottoms[row.column] += row.height ?? usualHeight * row.size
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
