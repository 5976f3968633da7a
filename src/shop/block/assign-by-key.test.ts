/*
 * Checks which fields survive when freshly loaded rows replace old ones.
 */
import { expect, test } from 'vitest'
import { keepAssignedFields, assignByKey } from './assign-by-key'

interface Row {
  id: number
  isPinned?: number
  tag?: string
}

test('reloaded rows keep the data that were added to them, but no fields that the new list leaves out', () => {
  const before = keepAssignedFields<Row>([{ id: 1, isPinned: 1 }, { id: 2 }], 'id', [])
  assignByKey(before, 'id', [{ id: 1, tag: '自营' }], 'id')
  // `isPinned` came with the old row itself, so it is dropped; `tag` was assigned later, so it
  // stays.
  const rows = keepAssignedFields<Row>([{ id: 2 }, { id: 1 }], 'id', before)
  expect(rows.map(({ id, tag, isPinned }) => [id, tag, isPinned])).toEqual([
    [2, undefined, undefined],
    [1, '自营', undefined],
  ])
})
