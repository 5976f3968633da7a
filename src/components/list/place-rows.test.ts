/*
 * Checks the pure layout functions of the list: `listRows` matches items with earlier rows,
 * `placeRows` distributes them over columns, and `findFirstIndex` searches the result.
 */
import { expect, test } from 'vitest'
import { findFirstIndex, listRows, placeRows } from './place-rows'

const items = (...ids: unknown[]) => ids.map((id) => ({ id }))

/**
 * Uses the indexes as ids and sets the heights as if measured, so the usual height of 100 has no
 * effect.
 */
function placeRowsOf(heights: number[], columns: number) {
  const rows = listRows(items(...heights.keys()), 'id', [])
  rows.forEach((row, index) => (row.height = heights[index]))
  const height = placeRows(rows, columns, 100)
  return { rows, height }
}

// In the first case, rows 1 to 3 fill column 1 up to 300. Both columns are then equal, so row 4
// goes to the left one and ends at 400.
test.each([
  [2, [300, 100, 100, 100, 100], [0, 1, 1, 1, 0], 400],
  [3, [100, 100, 100, 50, 50, 50], [0, 1, 2, 0, 1, 2], 150],
  [1, [10, 20], [0, 0], 30],
])('in %i columns each row goes to the shortest', (columns, heights, expectedColumns, height) => {
  const placed = placeRowsOf(heights, columns)
  expect(placed.rows.map(({ column }) => column)).toEqual(expectedColumns)
  expect(placed.height).toBe(height)
})

test('a row that has been seen keeps its column when another grows', () => {
  const { rows } = placeRowsOf([100, 100, 100, 100], 2)
  // Placed anew, row 2 would move to column 1, which now ends at 100.
  rows[0].height = 500
  placeRows(rows, 2, 100)
  expect(rows.map(({ column }) => column)).toEqual([0, 1, 0, 1])
  expect(rows[2].top).toBe(500)
})

test('listRows keeps the heights of the items that stay in a changed list', () => {
  const { rows } = placeRowsOf([10, 20, 30], 1)
  // Item 2 moves from index 2 to 1 and keeps its 30; item 3 is new and has no height.
  const rowsAfter = listRows(items(0, 2, 3), 'id', rows)
  expect(rowsAfter.map(({ height }) => height)).toEqual([10, 30, undefined])
})

test('listRows gives each item a unique key, even if ids are missing or repeated', () => {
  const rows = listRows(items('a', 'a', undefined, null, ''), 'id', [])
  expect(new Set(rows.map(({ key }) => key)).size).toBe(5)
})

test('a tall item is found as long as its end is visible', () => {
  const { rows } = placeRowsOf([1000, 10, 10, 10, 10], 2)
  // Column 1 ends at 40, but `reach` is 1000 for all five rows, so the search finds row 0, or
  // nothing (5) beyond 1000.
  expect(findFirstIndex(rows, (row) => row.reach > 900)).toBe(0)
  expect(findFirstIndex(rows, (row) => row.reach > 1000)).toBe(5)
})
