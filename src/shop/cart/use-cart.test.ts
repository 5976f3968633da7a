/*
 * Runs the cart of `provideCart` against a mocked server and settles responses in a chosen order,
 * to check what stays visible when loads, changes and logins overlap. `setUp` supplies a new store
 * and a server with one cart line, and `pendingResponse` holds a response back until the test
 * releases it. Loads end at `getCartInfoList` or a `loadCart` of the test's own, while changes
 * pass through `@/api/cart` to the mocked `post`. Before a test starts what is to overtake a
 * request, it waits until that request has been sent.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import * as api from '@/api/cart'
import { useCartStore } from '@/store/modules/cart'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import exampleCartItemGoods from './exampleCartItemGoods.vue'
import { cartLinesOf, provideCart, validLines } from './use-cart'

// With `spy`, the functions keep their real code but record their calls, and a test can override
// single answers.
vi.mock('@/api/cart', { spy: true })
vi.mock('@/api/cart-count', () => ({ getCartCount: async () => {}, loadedCartCount: () => 1, forgetCartCounts() {} }))
vi.mock('@/utils/track', () => ({ userBehaviorTrackAjax: () => {} }))
const { getCartInfoList, cartChangeChecked, cartNumEdit, cartDeleteUpdate } = vi.mocked(api)
const post = vi.spyOn(minRequest, 'post')
beforeEach(() => void post.mockReset().mockResolvedValue({ code: '0', data: null }))

/** Creates a cart, and a server on which it has one line. */
function setUp() {
  setActivePinia(createPinia())
  const line = { itemId: 7, storeMpId: 1, num: 1, checked: 1, stockNum: 9, price: 5, picUrl: '', chineseName: '茶杯' }
  const cartResponse = (fields: Partial<api.CartItem> = {}): any => ({
    code: '0',
    data: { cartStoreList: [{ storeId: 1, cartStoreHermesList: [{ itemList: [{ ...line, ...fields }] }] }] },
  })
  // The reset also drops calls and queued answers of earlier tests, so that call counts start from
  // 0.
  getCartInfoList.mockReset().mockResolvedValue(cartResponse())
  let cart!: ReturnType<typeof provideCart>
  // `provide` and `watch` need a component's setup, so a component that renders only an empty
  // element hosts the cart.
  mount(defineComponent({ setup: () => ((cart = provideCart(() => ({ businessType: 1 }))), () => h('i')) }))
  // The line is looked up at each call, since a load may put a new object in its place.
  return { cart, cartResponse, shownLine: () => cartLinesOf(cart.info?.cartStoreList)[0] }
}
function pendingResponse() {
  let resolve!: (response: any) => void
  return { promise: new Promise<any>((done) => (resolve = done)), resolve: (response: any) => resolve(response) }
}

test('if the cart is loaded twice at once, only the newest response counts', async () => {
  const { cart, cartResponse, shownLine } = setUp()
  const olderResponse = pendingResponse()
  getCartInfoList.mockReturnValueOnce(olderResponse.promise).mockResolvedValueOnce(cartResponse({ num: 5 }))
  const first = cart.getCartList()
  // A load that is overtaken before its turn sends nothing. Without this wait, the second load
  // could take the held-back answer.
  await vi.waitFor(() => expect(getCartInfoList).toHaveBeenCalled())
  await cart.getCartList()
  olderResponse.resolve(cartResponse({ num: 2 }))
  await first
  expect(shownLine().num).toBe(5)
})

test('a change in the cart isn’t undone by an older response, but by a refusal', async () => {
  const { cart, cartResponse, shownLine } = setUp()
  await cart.getCartList()
  const olderResponse = pendingResponse()
  getCartInfoList.mockReturnValueOnce(olderResponse.promise).mockResolvedValue(cartResponse({ num: 3 }))
  const reload = cart.getCartList()
  await vi.waitFor(() => expect(getCartInfoList).toHaveBeenCalledTimes(2))
  // The new number is set before the first `await`, so it shows at once. The change also counts as
  // a newer request, which makes the running reload outdated.
  const saved = cart.setNum(shownLine(), 3)
  expect(shownLine().num).toBe(3)
  olderResponse.resolve(cartResponse({ num: 1 }))
  await reload
  expect(shownLine().num).toBe(3)
  await saved

  // The reload after a refused change fails as well. The values below can therefore only come from
  // the rollback, such as 4 back to 3.
  getCartInfoList.mockRejectedValue({ code: '1' })
  cartNumEdit.mockRejectedValueOnce({ code: '1' })
  await expect(cart.setNum(shownLine(), 4)).rejects.toEqual({ code: '1' })
  expect(shownLine().num).toBe(3)
  cartChangeChecked.mockRejectedValueOnce({ code: '1' })
  await expect(cart.checkboxOf([shownLine()]).toggle()).rejects.toEqual({ code: '1' })
  expect(cart.checkboxOf([shownLine()]).isChecked).toBe(true)
  cartDeleteUpdate.mockRejectedValueOnce({ code: '1' })
  // The line disappears before the request settles. After the refusal, the earlier `info` object
  // is put back.
  const removal = cart.removeLines([shownLine()])
  expect(shownLine()).toBeUndefined()
  await expect(removal).rejects.toEqual({ code: '1' })
  expect(shownLine().itemId).toBe(7)
})

test('a late cart response isn’t saved for the next shopper', async () => {
  const { cart, cartResponse } = setUp()
  const late = pendingResponse()
  getCartInfoList.mockReturnValueOnce(late.promise)
  const loading = cart.getCartList()
  await vi.waitFor(() => expect(getCartInfoList).toHaveBeenCalled())
  useCartStore().forgetCarts()
  late.resolve(cartResponse())
  await loading
  // The load stores its response in the `records` object that it found at its start, not in the
  // one that has replaced it.
  expect(useCartStore().records).toEqual({})
})

test('at the login, an empty guest cart is forgotten, but goods stay shown until the new cart has loaded', async () => {
  const { cart, shownLine } = setUp()
  getCartInfoList.mockResolvedValueOnce({ code: '0', data: { cartSummary: { totalNum: 0, totalAmount: 0 } } } as any)
  await cart.getCartList()
  expect(cart.info).toBeDefined()
  useCartStore().forgetRecords()
  // The watcher on `records` runs synchronously, so no tick has to pass before this check.
  expect(cart.info).toBeUndefined()
  await cart.getCartList()
  useCartStore().forgetRecords()
  expect(shownLine().itemId).toBe(7)
})

test('a cart change that waits for an earlier one isn’t sent once another member has logged in', async () => {
  const { cart, shownLine } = setUp()
  await cart.getCartList()
  const first = pendingResponse()
  post.mockReturnValueOnce(first.promise)
  // `allSettled` is used because only the number of requests matters here, not how the second
  // change ends.
  const changes = Promise.allSettled([cart.setNum(shownLine(), 2), cart.setNum(shownLine(), 3)])
  await vi.waitFor(() => expect(post).toHaveBeenCalled())
  // The login happens while the first change is under way and the second still waits for its turn.
  minCache.set('ut', 'next')
  first.resolve({ code: '0' })
  await changes
  minCache.delete('ut')
  expect(post).toHaveBeenCalledOnce()
})

test('cart changes are sent one after the other, and the checkout waits for the last one', async () => {
  const { cart, shownLine } = setUp()
  await cart.getCartList()
  const first = pendingResponse()
  post.mockReturnValueOnce(first.promise)
  void cart.checkboxOf([shownLine()]).toggle()
  // The first tap has already set `checked` to 0, so this new checkbox state sends 1.
  void cart.checkboxOf([shownLine()]).toggle()
  const onAllSent = vi.fn()
  const allSent = cart.waitUntilSent().then(onAllSent)
  await vi.waitFor(() => expect(post).toHaveBeenCalled())
  expect(onAllSent).not.toHaveBeenCalled()
  first.resolve({ code: '0' })
  await allSent
  expect(post.mock.calls.map(([, data]) => data)).toMatchObject([{ checked: 0 }, { checked: 1 }])
  expect(post).toHaveBeenLastCalledWith(expect.anything(), expect.anything(), { timeout: 30_000 })
})

test('the pickup and delivery carts of neighbours’ purchases never mix their goods', async () => {
  setUp()
  // `itemId` equals `refId`, so the shown ids tell which purchase a line belongs to. The lines
  // have no `refId` themselves; the cart copies it from the purchase.
  const makeActivity = (refId: number) => ({
    refId,
    cartStoreList: [{ storeId: 1, cartStoreHermesList: [{ itemList: [{ itemId: refId, num: 1, checked: 1 }] }] }],
  })
  const cartsResponse = (...refIds: number[]): any => ({ code: '0', data: { cartViewList: refIds.map(makeActivity) } })
  const loadCart = vi.fn().mockResolvedValue(cartsResponse(1, 2))
  let subType = 2901
  let cart!: ReturnType<typeof provideCart>
  mount(defineComponent(() => ((cart = provideCart(() => ({ businessType: 2, subType }), loadCart)), () => h('i'))))
  const shownIds = () => validLines(cart.info).map(({ itemId }) => itemId)
  await cart.getCartList()

  const olderResponse = pendingResponse()
  loadCart.mockReturnValueOnce(olderResponse.promise).mockResolvedValueOnce(cartsResponse(3))
  const first = cart.getCartList()
  // The kind of cart is read when a load gets its turn. `subType` may change only after that, or
  // this request would already be for 2902.
  await vi.waitFor(() => expect(loadCart).toHaveBeenCalledTimes(2))
  subType = 2902
  const second = cart.getCartList()
  await vi.waitFor(() => expect(loadCart).toHaveBeenCalledTimes(3))
  await second
  olderResponse.resolve(cartsResponse(1, 2))
  await first
  expect(shownIds()).toEqual([3])

  subType = 2901
  const slow = pendingResponse()
  loadCart.mockReturnValueOnce(slow.promise)
  const third = cart.getCartList()
  // The answer is still held back, so these lines come from the record saved for 2901.
  await vi.waitFor(() => expect(shownIds()).toEqual([1, 2]))
  slow.resolve(cartsResponse(1, 2))
  await third
  // The reload after the removal never gets an answer, so it can't bring the removed line back.
  loadCart.mockReturnValue(pendingResponse().promise)
  void cart.removeLines([validLines(cart.info)[0]])
  expect(shownIds()).toEqual([2])
  const itemIdList = [{ itemId: 1, refId: 1 }]
  await vi.waitFor(() =>
    expect(cartDeleteUpdate).toHaveBeenLastCalledWith({ businessType: 2, subType: 2901, itemIdList }),
  )
})

test('a cart line shows the amount of its promotion, but no promotion price or limit of 0', () => {
  setActivePinia(createPinia())
  const offer = { id: 1, tagName: '立减', tips: 5 }
  const none = { hermesPrice: 0, estimatePrice: 0, overLimitCanBuy: 1, limitQuantity: 0 }
  const goods = { itemId: 7, storeMpId: 1, num: 1, price: 5, chineseName: '茶杯' }
  const item = { ...goods, ...none, singleDiscountTagList: [offer] }
  const setup = () => {
    // The cart is provided by the parent, since `inject` finds only what a component above has
    // provided.
    provideCart(() => ({ businessType: 1 }))
    return () => h(exampleCartItemGoods, { item: item as unknown as api.CartItem })
  }
  const text = mount(defineComponent({ setup })).text()
  expect(text).toMatch(/¥5\.00.*立减\s*5/)
  expect(text).not.toMatch(/¥0|限购/)
})
