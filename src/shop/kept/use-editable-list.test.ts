/*
 * Runs the editable list on a real paged list whose server is a local array. Deleting through
 * `remove` changes that array, and a later `reload` reads it again.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { usePagedList } from '@/hooks'
import { useEditableList } from './use-editable-list'

function setUpList() {
  let stored = [{ id: 1 }, { id: 2 }, { id: 3 }]
  const list = usePagedList(async () => stored)
  // A rejection set with `mockRejectedValueOnce` replaces this function for one call, so `stored`
  // keeps its rows then.
  const remove = vi.fn(async (ids: unknown[]) => void (stored = stored.filter(({ id }) => !ids.includes(id))))
  const shownIds = () => list.items.map(({ id }) => id)
  return { list, ...useEditableList(list, remove), remove, shownIds }
}

test('deleted rows disappear at once, and come back if the server refuses', async () => {
  const { list, ticked, isAllTicked, deleteRows, remove, shownIds } = setUpList()
  await list.reload()
  isAllTicked.value = true
  expect(ticked.value).toEqual([1, 2, 3])
  ticked.value = [1, 3]
  expect(isAllTicked.value).toBe(false)

  remove.mockRejectedValueOnce({ code: '1' })
  const refused = deleteRows(ticked.value)
  // Checked before awaiting, as the row has to vanish without waiting for the server.
  expect(shownIds()).toEqual([2])
  await refused
  expect(shownIds()).toEqual([1, 2, 3])

  await deleteRows([1, 3])
  expect(shownIds()).toEqual([2])
  expect(isAllTicked.value).toBe(false)
})

test('a row that is missing after a reload is no longer ticked', async () => {
  const { list, ticked, remove } = setUpList()
  await list.reload()
  ticked.value = [1, 3]
  // Bypasses `deleteRows`, which would clear the ticks itself.
  await remove([1])
  await list.reload()
  // The watcher that prunes the ticks runs asynchronously after `items` changes.
  await nextTick()
  expect(ticked.value).toEqual([3])
})
