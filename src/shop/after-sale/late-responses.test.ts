/*
 * Checks that a change to a list survives a response that was requested before the change. For
 * each kind of change, the test loads a list, starts a reload, makes the change and only then lets
 * the reload answer with the old row. Returns and coupons share the `loadRows` mock, whose
 * promises stay open until the test resolves them.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { ReturnRecord } from '@/api/after-sale'
import { useLoginStore } from '@/store/modules/login'
import { events } from '@/utils/events'
import { useCoupon } from '../coupon/use-coupon'
import { useSellCenter } from './use-sell-center'

const loadRows = vi.hoisted(() => vi.fn())
vi.mock('@/api/after-sale', () => ({ queryList: loadRows }))
vi.mock('@/api/coupon', async (load) => ({
  ...(await load<object>()),
  couponCentreList: loadRows,
  couponHelpListCount: async () => ({ data: 0 }),
  receiveCoupon: async () => ({ data: { isReceive: 1, canReceive: 0 } }),
}))

const row = { id: 7, hermesId: 7, returnStatus: 1, isReceive: 0, canReceive: 1 }
interface Change {
  list: { items: object[]; reload: () => unknown }
  change: () => unknown
  expectedRows: object[]
}
const changes: Record<string, () => Change> = {
  'a return that was deleted': () => {
    const { records } = useSellCenter(() => ({}))
    return { list: records, change: () => events.emit('deleted', { kind: 'return', id: 7 }), expectedRows: [] }
  },
  'a return that was taken back': () => {
    const { records, replaceRecord } = useSellCenter(() => ({}))
    const changedReturn = { id: 7, returnStatus: 9 }
    return { list: records, change: () => replaceRecord(changedReturn as ReturnRecord), expectedRows: [changedReturn] }
  },
  'a coupon that was received': () => {
    const { list, getCoupons } = useCoupon()
    return { list, change: () => getCoupons(list.items[0]), expectedRows: [{ isReceive: 1, canReceive: 0 }] }
  },
}

test.each(Object.entries(changes))(
  '%s stays changed in the list when an older response arrives late',
  async (_, setUpChange) => {
    useLoginStore().setUt('member')
    const responses: (() => void)[] = []
    // Each call leaves its promise open and stores the function that answers it, so the test
    // decides when a response arrives.
    loadRows.mockImplementation(() => new Promise((respond) => responses.push(() => respond({ data: [row] }))))
    const { list, change, expectedRows } = effectScope().run(setUpChange)!
    responses[0]()
    await flushPromises()
    expect(list.items).toMatchObject([row])

    // The reload isn't awaited, since its response is held back until after the change. Awaiting
    // it here would never end.
    void list.reload()
    await change()
    responses[1]()
    await flushPromises()
    expect(list.items).toMatchObject(expectedRows)
  },
)
