/*
 * Checks the helpers that prepare records, queries, trees and groups by comparing whole results,
 * so that the order of fields and rows counts as well.
 */
import { expect, test } from 'vitest'
import { buildQuery } from './build-query'
import { formHasValue } from './form-has-value'
import { buildTree, flattenTree, groupListBy } from './misc'

test('formHasValue drops empty fields, at every depth', () => {
  const record = { a: '', b: 0, c: [], d: { e: null }, f: false }
  expect(formHasValue(record)).toEqual({ b: 0, d: {}, f: false })
  // With false as the second argument the empty list stays, while the empty text and the nested
  // null still go.
  expect(formHasValue(record, false)).toEqual({ b: 0, c: [], d: {}, f: false })
})

test.each([
  [undefined, '?a=1&b[]=2&b[]=3'],
  ['indices', '?a=1&b[0]=2&b[1]=3'],
  ['repeat', '?a=1&b=2&b=3'],
  ['comma', '?a=1&b=2,3'],
] as const)('buildQuery writes lists as %s', (format, text) => {
  expect(buildQuery({ a: 1, b: [2, 3], c: '' }, true, format)).toBe(text)
  expect(buildQuery({ c: '' }, true, format)).toBe('')
})

test('buildTree puts each row under its parent, and rows without a parent at the top', () => {
  const list = [
    { id: 2, parentId: 1 },
    { id: 3, parentId: 99 },
    { id: 4, parentId: '2' },
  ]
  // Row 4 finds its parent 2 although its parentId is a text. Row 3, whose parent 99 isn't in the
  // list, comes out at the top with '' as its parentId.
  const flat = flattenTree(buildTree(list, 'id', 'children', 'parentId', 1), 'id', 'children', 'parentId')
  expect(flat.map(({ id, parentId, _level }) => [id, parentId, _level])).toEqual([
    [2, '', 1],
    [4, 2, 2],
    [3, '', 1],
  ])
})

test('groupListBy keeps the order of the first items', () => {
  expect(groupListBy([3, 1, 5, 2], (number) => [number % 2])).toEqual([[3, 1, 5], [2]])
})
