/*
 * Mounts single product tiles and checks where a tap leads: to a page through the mocked router,
 * to the cart popup through its store, to a toast, or to a tracking call. These places are shared
 * by all tests here and are reset after each one. Most tests start from the same buyable product
 * and override only the fields that matter to them.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { globalStore } from '@/store'
import { useAppStore } from '@/store/modules/app'
import { useCartStore } from '@/store/modules/cart'
import { feedback } from '@/kit/feedback'
import { minCache } from '@/utils/min-cache'
import cmsGoodsL1c1Item from './cmsGoodsL1c1Item.vue'
import cmsGoodsR1c2Item from './cmsGoodsR1c2Item.vue'

/**
 * Vitest moves `vi.mock` above the imports, so the function that its factory uses has to be
 * created up there too.
 */
const push = vi.hoisted(() => vi.fn())
// Only `useRouter` is replaced. Everything else in the module stays real.
vi.mock('@/kit/pages', async (load) => ({ ...(await load<object>()), useRouter: () => ({ push }) }))

const goods = { mpId: 5, skuId: 8, mpName: '绿茶', picUrl: '/tea', stockNum: 3, canAddCart: true, salePriceWithTax: 20 }
const templateVariable = { style: 2, showName: true, showPrice: true, showBuyButton: true, buyButtonStyle: 'add-cart' }
/**
 * `item` is merged into the default goods, but a `templateVariable` in `props` replaces the
 * default settings completely.
 */
const mountRow = (item: object = {}, props: object = {}) =>
  mount(cmsGoodsL1c1Item, {
    props: { item: { ...goods, ...item }, templateVariable, ...props },
    global: { plugins: [globalStore] },
  })
const track = vi.spyOn(useAppStore(), 'userBehaviorTrack').mockResolvedValue()

// The spies are cleared, not restored, so `track` keeps its harmless result. Without emptying the
// cache, the single-store mode set by one test would also block taps in the next.
afterEach(() => {
  push.mockClear()
  track.mockClear()
  minCache.clear()
  useCartStore().setAddShow(false)
  feedback.toast = undefined
})

test('the product page opens with the name, picture and price of the tapped row', async () => {
  await mountRow({ hermes: { hermesId: 7 }, customName: '明前绿茶' }).trigger('click')
  expect(push).toHaveBeenCalledOnce()
  // `given` carries what the row already shows, with the retailer's `customName` taking precedence
  // over `mpName`.
  expect(push.mock.calls[0][0]).toMatchObject({
    name: 'ProductDetail',
    params: { mpId: 5, hermesId: 7, pageType: undefined },
    given: { mpName: '明前绿茶', picUrl: expect.stringContaining('/tea'), salePriceWithTax: 20 },
  })
})

// A variant with id 5 and parent 3 opens page 3. In the points mall the id stays 5, and `pageType`
// 18 is added.
test.each([
  ['a variant opens its series', { parentId: 3 }, {}, { mpId: 3 }],
  ['in the points mall goods are exchanged', {}, { cmsPageType: 3 }, { mpId: 5, pageType: 18 }],
])('a tap on goods opens the right product page: %s', async (_, item, props, params) => {
  await mountRow(item, props).trigger('click')
  expect(push.mock.calls[0][0].params).toMatchObject(params)
})

// Style "1" is a button with a text. If the text is missing, the icon takes over, and its label
// keeps the button recognisable.
test('a buy button without a text is shown as a cart', () => {
  const buyButtonWith = (buyButtonText?: string) =>
    mountRow({}, { templateVariable: { ...templateVariable, buyButtonStyle: '1', buyButtonText } }).get(
      '.goods-buy-button',
    )
  expect(buyButtonWith('抢购').text()).toBe('抢购')
  expect(buyButtonWith().attributes('aria-label')).toBe('加入购物车')
})

// For a variant the popup gets the parent as `mpId`, and the variant's own id 5 as `skuId` in
// place of 8. With `silence`, the variant's id stays the `mpId`.
test.each([
  [{}, {}, { mpId: 5, skuId: 8, action: 'cart' }],
  [{ parentId: 3 }, {}, { mpId: 3, skuId: 5, action: 'cart' }],
  [{ parentId: 3 }, { silence: true }, { mpId: 5, action: 'silence' }],
  [{ hermes: { hermesId: 7 } }, { detail: true }, { mpId: 5, skuId: 8, hermes: { hermesId: 7 }, action: 'detail' }],
])(
  'the cart button of goods with %o and %o opens the cart popup with %o, and no product page',
  async (item, props, params) => {
    await mountRow(item, props).get('[aria-label=加入购物车]').trigger('click')
    expect(useCartStore().show).toBe(true)
    expect(useCartStore().params).toMatchObject(params)
    // The button lies inside the row, whose own tap opens the product page, so the tap must not
    // reach the row.
    expect(push).not.toHaveBeenCalled()
  },
)

test.each([
  [{ canAddCart: null }, false],
  [{ hermesStatus: 2 }, false],
  [{ hermesStatus: 4 }, true],
])('goods with %o have a cart button: %s', (item, canBuy) => {
  expect(mountRow(item).find('[aria-label=加入购物车]').exists()).toBe(canBuy)
})

test('in an app of a single store, goods of other stores can be neither opened nor bought', async () => {
  minCache.set('appInfo', { domainMode: 2 })
  minCache.set('store', { storeId: 2 })
  const tile = mountRow({ storeId: 1 })
  await tile.trigger('click')
  await tile.get('[aria-label=加入购物车]').trigger('click')
  // The row neither opened a page nor the popup, but a toast appeared.
  expect([push.mock.calls.length, useCartStore().show, !!feedback.toast]).toEqual([0, false, true])
  // The store id is a string here and a number in the cache, and the two must still count as the
  // same store.
  const tileOfOwnStore = mountRow(
    { storeId: '2', storeName: '陆家嘴店' },
    { templateVariable: { ...templateVariable, cmsHideO2oMerchant: true } },
  )
  await tileOfOwnStore.get('.goods-shop').trigger('click')
  // Even a tap on the store's line opens the product in this mode, not a page of the store.
  expect(push.mock.calls.map(([{ name }]) => name)).toEqual(['ProductDetail'])
})

test('a tap on the live sign opens the live room, not the product', async () => {
  await mountRow({ live: 12 }).get('.goods-picture__live').trigger('click')
  // Comparing the whole list of calls also proves that the tap didn't open the product as well.
  expect(push.mock.calls).toEqual([[{ name: 'Livestream', params: { liveId: 12 } }]])
  expect(mountRow({ live: 12 }, { cmsPageType: 3 }).find('.goods-picture__live').exists()).toBe(false)
})

test('a tap on goods is reported only if they stand in a module of a page', async () => {
  const itemObject = { id: 4, pageId: 1, templateCode: 'goods-recommend', templateVariable: {} }
  // With this setting a tap is recorded without opening a page, so the test sees the tracking
  // alone.
  const settings = { ...templateVariable, disabledGoDetail: true }
  await mountRow({}, { itemObject, templateVariable: settings }).trigger('click', { clientX: 30, clientY: 40 })
  expect(track.mock.calls).toEqual([
    [{ page_id: 1, x: 30, y: 40, module_type: 'recommend', module_id: 4, module_content_id: 5 }],
  ])
  expect(push).not.toHaveBeenCalled()
  await mountRow().trigger('click')
  // The count is still one from the first tap, because the second row has no `itemObject`.
  expect(track).toHaveBeenCalledOnce()
})

// Sold out takes precedence when both stamps would apply. With the default stock of 3, only the
// status counts. An unknown stock of null isn't treated as zero.
test.each([
  [{ stockNum: 0, mpStatus: 1 }, ['已售罄']],
  [{ mpStatus: 1 }, ['已下架']],
  [{ stockNum: null }, []],
])('goods with %o have the stamps %j', (item, text) => {
  const tile = mountRow(item, { templateVariable: { ...templateVariable, showSellOut: true } })
  expect(tile.findAll('svg[role=img]').map((stamp) => stamp.attributes('aria-label'))).toEqual(text)
})

// The same `hermesStatus` of 2 removes the button from a full-width row in any case, but from
// these tiles only when `showComment` is on.
test('in rows of two, cards with reviews have no cart button before the promotion starts', () => {
  const mountTile = (showComment: boolean) =>
    mount(cmsGoodsR1c2Item, {
      props: { item: { ...goods, hermesStatus: 2 }, templateVariable: { ...templateVariable, showComment } },
    })
  expect(mountTile(false).find('[aria-label=加入购物车]').exists()).toBe(true)
  expect(mountTile(true).find('[aria-label=加入购物车]').exists()).toBe(false)
})
