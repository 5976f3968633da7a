/*
 * Draws pages of navigation entries as rows of signs and checks which columns and entries are
 * left.
 */
import { expect, test } from 'vitest'
import { removeEmptyColumns } from './nav-pages'

/** Returns a page of entries. "x" is an entry with a picture, "-" is an empty entry. */
const entriesOf = (rows: string) =>
  [...rows.replaceAll(' ', '')].map((sign, index) => (sign === 'x' ? { img: `${index}` } : {}))

// In the second case, the picture at index 8 is in column 8 % 5 + 1 = 4. One of five columns goes,
// which leaves 8 of 10 entries.
test.each([
  ['ends with the last column that has a picture', ['xxxxx xxxxx', 'xxxxx xxxxx', 'xx--- -----'], [5, 5, 2], 4],
  ['looks at every row', ['xx--- ---x-'], [4], 8],
  ['leaves pages without pictures out', ['xxxxx xxxxx', '----- -----'], [5], 10],
  ['keeps a blank page between others', ['x---- -----', '----- -----', 'x---- -----'], [5, 5, 1], 2],
  ['is nothing without any picture', ['----- -----'], [], undefined],
  ['is nothing without pages', [], [], undefined],
])('a strip of navigation pictures %s', (_, rows, columns, lastCount) => {
  // `entriesOf` drops the spaces, which only separate the rows for the reader.
  const pages = removeEmptyColumns(rows.map(entriesOf), 5)
  expect(pages.map((page) => page.columns)).toEqual(columns)
  expect(pages.at(-1)?.entries.length).toBe(lastCount)
})
