/*
 * Checks how `useRowChanges` undoes optimistic changes to a paged list when saving fails. Each
 * case emits its changes in order, lets their promises settle and compares the rows left in the
 * list.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { events } from '@/utils/events'
import { usePagedList, type PagedList } from './use-paged-list'
import { useRowChanges } from './use-row-changes'

const home = { id: 1, userName: '小满', isDefault: 1 }
const office = { id: 2, userName: '小林', isDefault: 0 }
/**
 * What `home` becomes in the list once `office` is saved as the default.
 */
const otherHome = { ...home, isDefault: 0 }
const newDefault = { ...office, isDefault: 1 }
const renamedDefault = { ...newDefault, userName: '王小明' }
const renamed = { ...office, userName: '王小明' }

test.each([
  ['both changes of an address', [newDefault, renamedDefault], [false, false], [home, office]],
  ['the first change of an address', [newDefault, renamedDefault], [false, true], [otherHome, renamedDefault]],
  ['the second change of an address', [newDefault, renamedDefault], [true, false], [otherHome, newDefault]],
  ['the change of one of two addresses', [otherHome, renamed], [false, true], [home, renamed]],
])('if the server refuses %s, the list shows the addresses as they are saved', async (_, sent, isSaved, shown) => {
  let list!: PagedList<typeof home>
  const setup = () => {
    list = usePagedList(async () => [home, office])
    useRowChanges('address', list)
    return () => null
  }
  mount({ setup })
  await flushPromises()
  // Nothing is awaited in this loop, so both changes are emitted before any failure is handled. If
  // both fail, undoing the first also restores the rows to which the second then returns: `home`
  // and `office`.
  for (const [index, record] of sent.entries()) {
    const saved = isSaved[index] ? Promise.resolve() : Promise.reject({ code: '1' })
    events.emit('saving', { kind: 'address', record, saved })
  }
  await flushPromises()
  expect(list.items).toEqual(shown)
})
