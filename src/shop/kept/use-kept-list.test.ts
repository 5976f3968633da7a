/*
 * Checks ticking and deleting against a local array in the role of the server: rows go before the
 * answer, return after a refusal, and lose their tick once a reload no longer lists them.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { usePagedList } from '@/hooks'
import { useEditableList } from './use-kept-list'

function setUp() {
  let stored = [{ id: 1 }, { id: 2 }, { id: 3 }]
  const list = usePagedList(async () => stored)
  const remove = vi.fn(async (ids: unknown[]) => void (stored = stored.filter(({ id }) => !ids.includes(id))))
  const ids = () => list.items.map(({ id }) => id)
  return { list, ...useEditableList(list, remove), remove, ids }
}

test('deleted rows disappear at once, and come back if the server refuses', async () => {
  const { list, ticked, isAll, drop, remove, ids } = setUp()
  await list.reload()
  isAll.value = true
  expect(ticked.value).toEqual([1, 2, 3])
  ticked.value = [1, 3]
  expect(isAll.value).toBe(false)

  remove.mockRejectedValueOnce({ code: '1' })
  // Not awaited yet, so that the next line sees the list while the request is pending. The later
  // `await` also shows that a refusal doesn't reject.
  const refused = drop(ticked.value)
  expect(ids()).toEqual([2])
  await refused
  expect(ids()).toEqual([1, 2, 3])

  await drop([1, 3])
  expect(ids()).toEqual([2])
  // One row is left and none is ticked, so 0 of 1 doesn't count as all.
  expect(isAll.value).toBe(false)
})

test('a row that is missing after a reload is no longer ticked', async () => {
  const { list, ticked, remove } = setUp()
  await list.reload()
  ticked.value = [1, 3]
  await remove([1])
  await list.reload()
  await nextTick()
  expect(ticked.value).toEqual([3])
})
