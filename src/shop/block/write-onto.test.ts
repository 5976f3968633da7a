/*
 * Passes one list through `keepWritten`, `writeOnto` and a second `keepWritten`, to compare what
 * each source leaves on the final rows.
 */
import { expect, test } from 'vitest'
import { keepWritten, writeOnto } from './write-onto'

interface Row {
  id: number
  isPinned?: number
  tag?: string
}

test('new rows keep what was written onto those before, and nothing that their list leaves out', () => {
  const before = keepWritten<Row>([{ id: 1, isPinned: 1 }, { id: 2 }], 'id', [])
  writeOnto(before, 'id', [{ id: 1, tag: '自营' }], 'id')
  // Row 1 loses `isPinned`, which came from its own list, but keeps `tag`, which `writeOnto`
  // added.
  const rows = keepWritten<Row>([{ id: 2 }, { id: 1 }], 'id', before)
  expect(rows.map(({ id, tag, isPinned }) => [id, tag, isPinned])).toEqual([
    [2, undefined, undefined],
    [1, '自营', undefined],
  ])
})
