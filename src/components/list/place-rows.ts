import type { InjectionKey } from 'vue'
import type { FastScroll } from './use-fast-scroll'

/**
 * Whether a list appears in place of other visible rows. If true, the list renders all its visible rows at once. If no
 * component provides this value, only lists with one column render them at once.
 */
export const replacesVisibleRowsKey: InjectionKey<boolean> = Symbol('wasInSight')

/** Visible part of a list or row. */
export interface Screen {
  /** Top of the screen, in px from the top of the list or row. */
  top: number
  /** Bottom of the screen, in px from the top of the list or row. */
  bottom: number
  /** Whether the page was last scrolled down. */
  goesDown: boolean
}

/**
 * Estimated height of rows that haven't been rendered yet. Several lists may share an estimate: the list with the most
 * measured rows updates it.
 */
export interface HeightEstimate {
  /** Average height in px of the measured rows. If rows differ in `size`, this is the height of a row of size 1. */
  height: number
  /** Number of measured rows. If 0, `height` is only a first guess. */
  rows: number
}

/** Information that a list gives to the lists within its rows, so that all of them scroll and render together. */
export interface OuterList {
  screen: () => Screen
  hasScrolled: () => boolean
  fastScroll: FastScroll
  /** Estimated height of rows, shared by the lists in all rows. */
  estimate: HeightEstimate
  /**
   * Called by the inner list when its height changes by `heightChange` px. An observer would report the change a frame
   * later, and the rows below would visibly jump.
   */
  grow: (heightChange: number) => void
}
export const outerListKey: InjectionKey<OuterList> = Symbol('aroundList')

/**
 * Heights in px at which items were last rendered. A new list with the same items uses them if it renders all visible
 * rows at once.
 */
export const renderedHeights = new WeakMap<object, number>()

export interface Row {
  key: unknown
  index: number
  column: number
  /** Distance in px from the top of the list. */
  top: number
  /**
   * Lowest bottom edge of this row and all rows before it, in px from the top of the list. It never decreases from row
   * to row, so `findFirstIndex` can search by it.
   */
  reach: number
  /** Likely height in relation to other rows, from `sizeOf`. Without `sizeOf`, all rows have 1. */
  size: number
  /** Measured height in px. Missing until the row has been rendered. */
  height?: number
  /** Whether the row has been placed by its measured height. The row then stays in its column. */
  isSettled?: boolean
  /** Whether only the row's `skeleton` is rendered, since the list was scrolled too fast for the whole item. */
  isSkeleton?: boolean
}

/** Returns a row for each item. Items that were in the list before keep their measured height. */
export function listRows<Item extends object>(
  items: readonly Item[],
  valueKey: string,
  before: readonly Row[],
  sizeOf: (item: Item) => number = () => 1,
): Row[] {
  const earlierRows = new Map(before.map((row) => [row.key, row]))
  const usedKeys = new Set<unknown>()
  return items.map((item, index) => {
    const ownKey = (item as Record<string, unknown>)[valueKey]
    const key = ownKey == null || ownKey === '' || usedKeys.has(ownKey) ? `#${index}` : ownKey
    usedKeys.add(key)
    const old = earlierRows.get(key)
    const row = old?.index === index ? old : { key, index, height: old?.height, column: 0, top: 0, reach: 0, size: 1 }
    row.size = sizeOf(item)
    return row
  })
}

/**
 * Places each row in the column that is the shortest so far, and returns the height of the list. Of equal columns, the
 * leftmost is used. A row that was placed by its measured height stays in its column.
 */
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

/**
 * Returns the index of the first row that passes the test, or the number of rows if none does. All rows after the first
 * match must pass, too, since this is a binary search.
 */
export function findFirstIndex(rows: readonly Row[], test: (row: Row) => boolean): number {
  let from = 0
  let to = rows.length
  while (from < to) {
    const middle = (from + to) >> 1
    if (test(rows[middle])) to = middle
    else from = middle + 1
  }
  return from
}
