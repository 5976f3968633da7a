/*
 * Runs `addCart` from the cart store against mounted `mAddCart` components and a mocked request,
 * and checks who reacts and in which order callbacks run. A fake page stack decides which
 * component belongs to the top page. The components share one global store and aren't unmounted,
 * so pages opened by the first test are still there in the second.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { cardAdd } from '@/api/product'
import { globalStore } from '@/store'
import { addCart, useCartStore } from '@/store/modules/cart'
import { useLoginStore } from '@/store/modules/login'
import { events } from '@/utils/events'
import './exampleSku.vue' // loaded in advance, since this takes long on a busy machine
import mAddCart from './mAddCart.vue'

const stack = vi.hoisted(() => ({ ids: [] as string[], mounted: '' }))
vi.mock('@/kit/pages', async (load) => ({
  ...(await load<object>()),
  router: {
    // A getter, so that each access sees the pages opened so far.
    get pages() {
      return stack.ids.map((id) => ({ id, emit() {} }))
    },
  },
  usePage: () => ({ id: stack.mounted, hasUnsavedInput: { value: false } }),
}))
vi.mock('@/utils/track', () => ({ userBehaviorTrackAjax: () => {} }))
vi.mock('@/api/product', () => ({ cardAdd: vi.fn() }))
vi.mock('@/api/cart-count', () => ({ getCartCount: async () => {}, loadedCartCount: () => 2 }))

beforeEach(() => useLoginStore().setUt('member'))

/**
 * The id has to be set before mounting, because `usePage` reads it to tell the component which
 * page it is on.
 */
function openPage(id: string) {
  stack.ids.push(id)
  stack.mounted = id
  mount(mAddCart, { global: { plugins: [globalStore] } })
}

test('only the top one of two product pages adds goods to the cart, and two quick additions both count', async () => {
  openPage('first')
  openPage('second')
  // Holds the answers back, so that both requests are under way before either ends.
  const responders: (() => void)[] = []
  vi.mocked(cardAdd).mockImplementation(() => new Promise((resolve) => responders.push(resolve as () => void)))
  const log: string[] = []
  events.on('addCartSuccess', () => log.push('added'))
  const addToCart = (name: string, mpId: number) =>
    addCart({ mpId, action: 'silence', finally: () => log.push(`${name} ends, open: ${useCartStore().show}`) })

  addToCart('shirt', 1)
  addToCart('shoes', 2)
  // Two pages and two additions would make four calls if the lower page reacted as well.
  await vi.waitFor(() => expect(cardAdd).toHaveBeenCalledTimes(2))
  expect(vi.mocked(cardAdd).mock.calls.map(([{ detail }]) => detail)).toMatchObject([
    { storeMpId: 1, num: 1 },
    { storeMpId: 2, num: 1 },
  ])

  for (const respond of responders) respond()
  await flushPromises()
  // The first addition to end must leave `show` on, since the second still needs it. Only the last
  // one turns it off.
  expect(log).toEqual(['added', 'shirt ends, open: true', 'added', 'shoes ends, open: false'])
  expect(useCartStore().count).toBe(2)
})

test('goods are reported as added only after the cart has accepted them', async () => {
  openPage('live')
  const log: string[] = []
  const addToCart = () =>
    addCart({
      mpId: 3,
      liveId: 8001,
      action: 'silence',
      added: () => log.push('added'),
      finally: () => log.push('end'),
    })
  // A refused addition runs `finally` but not `added`. In the accepted one, `added` comes before
  // `finally`, even though the answer carries no data.
  vi.mocked(cardAdd).mockRejectedValueOnce({ message: '库存不足' })
  addToCart()
  await vi.waitFor(() => expect(log).toEqual(['end']))
  vi.mocked(cardAdd).mockResolvedValueOnce({ code: '0', data: null })
  addToCart()
  await vi.waitFor(() => expect(log).toEqual(['end', 'added', 'end']))
  expect(vi.mocked(cardAdd).mock.lastCall![0].detail).toMatchObject({ storeMpId: 3, liveId: 8001 })
})
