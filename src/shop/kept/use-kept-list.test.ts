import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { useKeptList } from './use-kept-list'

interface Row {
  id: number
  price?: number
  isPinned?: number
}

function setUp() {
  let stored: Row[] = [{ id: 1 }, { id: 2 }, { id: 3 }]
  const complete = vi.fn(async (rows: Row[]) => rows.forEach((row) => (row.price = row.id * 10)))
  const remove = vi.fn(async (ids: unknown[]) => void (stored = stored.filter(({ id }) => !ids.includes(id))))
  const kept = useKeptList<Row>(async () => ({ data: stored, total: stored.length }), { key: 'id', remove, complete })
  const ids = () => kept.list.items.map(({ id }) => id)
  return { ...kept, complete, remove, ids, stored }
}

test('rows keep their prices through a reload until new ones have come, and nothing that their list leaves out', async () => {
  const { list, complete, stored } = setUp()
  stored[0].isPinned = 1
  await list.reload()
  expect(list.items[0]).toMatchObject({ isPinned: 1 })
  complete.mockReturnValue(new Promise(() => {}))
  stored[0] = { id: 1 }
  await list.reload()
  expect(list.items.map(({ price, isPinned }) => [price, isPinned])).toEqual(
    [[10], [20], [30]].map(([price]) => [price, undefined]),
  )
})

test('ticked rows go at once, and come back when the server refuses', async () => {
  const { list, ticked, isAll, drop, remove, ids } = setUp()
  await list.reload()
  isAll.value = true
  expect(ticked.value).toEqual([1, 2, 3])
  ticked.value = [1, 3]
  expect(isAll.value).toBe(false)

  remove.mockRejectedValueOnce({ code: '1' })
  const refused = drop(ticked.value)
  expect(ids()).toEqual([2])
  await refused
  expect(ids()).toEqual([1, 2, 3])

  await drop([1, 3])
  expect(ids()).toEqual([2])
  expect(isAll.value).toBe(false)
})

test('what is listed no longer is ticked no longer', async () => {
  const { list, ticked, remove } = setUp()
  await list.reload()
  ticked.value = [1, 3]
  await remove([1])
  await list.reload()
  await nextTick()
  expect(ticked.value).toEqual([3])
})
