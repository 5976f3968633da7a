/*
 * Mounts the goods card and checks what its taps and stamps do. Each card goes through
 * `mountCard`, whose default `mpId` 5 and `canAddCart` a case can override. Taps are judged by
 * their effects outside the card: calls of the mocked `push`, the state of the cart store and the
 * toast.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { globalStore } from '@/store'
import { useCartStore } from '@/store/modules/cart'
import { feedback } from '@/kit/feedback'
import { minCache } from '@/utils/min-cache'
import mGoodsCard from './mGoodsCard.vue'

/**
 * Vitest moves `vi.mock` above the imports, so `push` is created in `vi.hoisted` to exist before
 * the factory runs.
 */
const push = vi.hoisted(() => vi.fn())
vi.mock('@/kit/pages', async (load) => ({ ...(await load<object>()), useRouter: () => ({ push }) }))

const mountCard = (props: object) =>
  mount(mGoodsCard, { props: { mpId: 5, canAddCart: true, ...props }, global: { plugins: [globalStore] } })

// The mock, cache, cart popup and toast outlive a card, so what one case leaves there would decide
// the next.
afterEach(() => {
  push.mockClear()
  minCache.clear()
  useCartStore().setAddShow(false)
  feedback.toast = undefined
})

test.each([
  [{ skuId: 8 }, { mpId: 5, skuId: 8, action: 'cart' }],
  [{ parentId: 3 }, { mpId: 3, skuId: 5, action: 'cart' }],
  [
    { silence: true, mpId: '', parentId: 3 },
    { mpId: 3, action: 'silence' },
  ],
])('the cart button of a card with %o opens the cart popup with %o, and no product page', async (props, params) => {
  // A variant's own id moves to `skuId` when it has a parent: `mpId` 5 with `parentId` 3 gives
  // `mpId` 3 and `skuId` 5.
  await mountCard(props).get('.icon-mask-cart').trigger('click')
  expect(useCartStore().params).toMatchObject(params)
  // The 0 proves that a tap on the button doesn't also count as a tap on the card around it.
  expect([useCartStore().show, push.mock.calls.length]).toEqual([true, 0])
})

test.each([
  [{}, { mpId: '5' }],
  [
    { parentId: 3, childMpId: 5, point: 100 },
    { mpId: '3', childMpId: '5', pageType: '18' },
  ],
])('a tap anywhere on a card with %o opens the product page once, with %o', async (props, params) => {
  for (const part of ['title', 'picture', 'bottom']) {
    await mountCard(props).get(`.goods-card__${part}`).trigger('click')
    expect(push).toHaveBeenCalledOnce()
    expect(push.mock.calls[0][0]).toMatchObject({ name: 'ProductDetail', params })
    // Without this, the second part's tap would be the second call and fail
    // `toHaveBeenCalledOnce`.
    push.mockClear()
  }
})

test.each([
  [1, false],
  ['2', true],
  [undefined, true],
])('in an app of store 2, goods of store %s can be opened: %s', async (storeId, isSold) => {
  // Goods of store 1 are refused with a toast. The string "2" matches the number 2, and goods
  // without a store aren't refused.
  minCache.set('appInfo', { domainMode: 2 })
  minCache.set('store', { storeId: 2 })
  const card = mountCard({ storeId })
  await card.get('.goods-card__title').trigger('click')
  await card.get('.icon-mask-cart').trigger('click')
  expect([push.mock.calls.length, useCartStore().show, !!feedback.toast]).toEqual(
    isSold ? [1, true, false] : [0, false, true],
  )
})

test.each([
  [{ stockNum: 0, mpStatus: 1 }, '已售罄'],
  [{ mpStatus: '1' }, '已下架'],
])('a card with %o has the stamp %s', (props, text) => {
  // Comparing the whole list also proves that there is no second stamp: goods with `stockNum` 0
  // and `mpStatus` 1 get only the first one.
  expect(
    mountCard(props)
      .findAll('svg[role=img]')
      .map((stamp) => stamp.attributes('aria-label')),
  ).toEqual([text])
})
