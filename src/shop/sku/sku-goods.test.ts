/*
 * Checks how a product's data are loaded: which response wins, what happens on failure, and how
 * prices, variants and extras are derived from the service's rows. The API modules are mocked,
 * while `loadSkuGoods` and the composables around it run for real. By default a price request
 * stays open until a test answers it through `priceRequests`, which lets tests settle requests in
 * any order. Tests that don't care about timing queue a finished response instead. `flushPromises`
 * has to run before a request is answered, because it is sent only after earlier asynchronous
 * steps.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { businessTypes } from '@/api/codes/cart'
import { goodsKinds } from '@/api/codes/product'
import { getProductSaleArea, searchResultMpPriceStockList } from '@/api/price'
import { getProductHermesBelt, getProductInfo, getProductSkuList } from '@/api/product'
import { setMapInfo } from '@/store/shop'
import { mainPriceOf } from '@/utils/goods-price'
import { loadSkuGoods, type SkuSettings } from './sku-goods'
import { useHermesBelt, useSkuGoods } from './use-sku-goods'

// Returns the place unchanged, so that no test waits for coordinates.
vi.mock('@/api/map', () => ({ withCoordinatesInTime: async (place: object) => place }))
// Keeps the module's other exports and replaces two requests. Vitest moves `vi.mock` calls above
// the imports, so the tested code gets the mocks as well.
vi.mock('@/api/price', async (load) => ({
  ...(await load<object>()),
  searchResultMpPriceStockList: vi.fn(),
  getProductSaleArea: vi.fn(async () => ({ data: { canAreaNotSale: false } })),
}))
// By default the product isn't a series, so `getProductSkuList` isn't called and needs no response
// here.
vi.mock('@/api/product', () => ({
  getProductInfo: vi.fn(async () => ({ data: { productVO: { typeOfProduct: 0 } } })),
  getProductSkuList: vi.fn(),
  getProductHermesBelt: vi.fn(async () => ({ data: null })),
}))

/**
 * The open price requests in the order in which they were sent; `at(-1)` is the newest.
 */
const priceRequests: { areaCode: unknown; respond: (price: number) => void; fail: () => void }[] = []
beforeEach(() => {
  // Empties the array instead of replacing it, since the mock and the tests share this one
  // constant.
  priceRequests.length = 0
  // Set again before each test, because a test may replace it with `mockResolvedValue`, which
  // would otherwise last into the next tests.
  vi.mocked(searchResultMpPriceStockList).mockImplementation(
    ({ areaCode }) =>
      new Promise((resolve, fail) =>
        priceRequests.push({
          areaCode,
          respond: (salePriceWithTax) => resolve({ code: '0', data: [{ mpId: 1, salePriceWithTax }] } as never),
          fail: () => fail({ code: '1' }),
        }),
      ),
  )
})

test('only the response for the newest product and region is shown', async () => {
  const settings = reactive<SkuSettings>({ mpId: 1, goods: { salePriceWithTax: 1 } })
  const { goods, isLoaded, loadProduct, cancelLoading } = useSkuGoods(settings)
  const price = () => goods.value.spu.salePriceWithTax
  void loadProduct()
  // Until the first response arrives, the price is the one passed in the settings, and the product
  // doesn't count as loaded.
  expect([price(), isLoaded.value]).toEqual([1, false])
  await flushPromises()
  // Changes the settings while the first request is still open, which makes that request outdated.
  Object.assign(settings, { mpId: 2, goods: { salePriceWithTax: 2 } })
  void loadProduct()
  await flushPromises()
  setMapInfo({ cityCode: 441900 }) // this city has no districts
  void loadProduct()
  await flushPromises()
  // Without a district, the code of the city has to be sent as the area.
  expect(priceRequests.map(({ areaCode }) => areaCode).at(-1)).toBe(441900)
  priceRequests.at(-1)!.respond(30)
  await flushPromises()
  // Answers the outdated requests late. The newest one is answered again too, but its promise is
  // already resolved with 30, so the 10 has no effect there.
  for (const { respond } of priceRequests) respond(10)
  await flushPromises()
  expect([price(), isLoaded.value]).toEqual([30, true])

  void loadProduct() // opens the same product again, whose old data stay until the response arrives
  expect([price(), isLoaded.value]).toEqual([30, true])
  await flushPromises()
  // The request is open at this point. Its later answer of 99 must not replace the 30 that is
  // shown.
  cancelLoading()
  priceRequests.at(-1)!.respond(99)
  await flushPromises()
  expect(price()).toBe(30)
})

test.each([
  ['stays in the same region', 310115, 1],
  ['disappears in another region', 330106, undefined],
])('if the service sends no price, the one from the list of goods %s', async (_, regionCode, price) => {
  vi.mocked(searchResultMpPriceStockList).mockResolvedValue({ code: '0', data: [] })
  // `pricedIn` is a text and the region's code a number, so the comparison has to work across both
  // types.
  const { goods, loadProduct } = useSkuGoods({ mpId: 1, goods: { salePriceWithTax: 1, pricedIn: '310115' } })
  setMapInfo({ regionCode })
  await loadProduct()
  expect(goods.value.spu.salePriceWithTax).toBe(price)
})

test('a product that fails to load reports only one error, and loads again at the next opening', async () => {
  const { isLoading, loadProduct } = useSkuGoods({ mpId: 1 })
  const first = loadProduct()
  await flushPromises()
  // Opens the product again while the first request is unanswered. The first call then yields
  // `false` without an error, and only the second rejects, so the shopper would see a single
  // message.
  const second = loadProduct()
  await flushPromises()
  priceRequests.forEach(({ fail }) => fail())
  expect(await first).toBe(false)
  await expect(second).rejects.toEqual({ code: '1' })
  expect(isLoading.value).toBe(false)
  const third = loadProduct()
  await flushPromises()
  // If the third opening had sent no request, this would answer one that has already failed, which
  // has no effect, and `third` wouldn't become `true`.
  priceRequests.at(-1)!.respond(5)
  expect(await third).toBe(true)
})

test.each([
  ['a free trial costs nothing', 2500, 2501, 0],
  ['what another trial costs is unknown', 2500, 2502, NaN],
  ['how far a bargain can go is unknown', 2300, 2301, NaN],
  ['a discounted product costs what it always does', 1400, 1401, 22.9],
])('if the service leaves out the price, %s', async (_, hermesType, hermesSubType, price) => {
  // The row has a promotion type but no `hermesPrice`. The usual price of 22.9 may stand in for it
  // only where the promotion can't change what is paid.
  const row = { mpId: 1, hermesType, hermesSubType, salePriceWithTax: 22.9 }
  vi.mocked(searchResultMpPriceStockList).mockResolvedValueOnce({ data: [row] } as never)
  const { spu } = await loadSkuGoods(1, { hermes: { hermesId: 7, hermesType } }, {})
  // `toBe` compares with `Object.is`, so an expected `NaN` matches `NaN`.
  expect(mainPriceOf(spu)).toBe(price)
})

test('dishes and services are recognised by the type in either part of the product’s record', async () => {
  // Sends one group of extras for both kinds of goods. `loadSkuGoods` keeps it for a dish, which
  // gives a length of 1, and drops it for a service.
  const loadTypeAndExtraCount = async (type: number) => {
    vi.mocked(getProductInfo).mockResolvedValueOnce({
      data: { productVO: { type, mpChargingGroupList: [{}] } },
    } as never)
    vi.mocked(searchResultMpPriceStockList).mockResolvedValueOnce({ data: [] } as never)
    const { businessType, specMaterialList } = await loadSkuGoods(1, {}, {})
    return [businessType, specMaterialList.length]
  }
  expect(await loadTypeAndExtraCount(goodsKinds.dish)).toEqual([businessTypes.alone, 1])
  expect(await loadTypeAndExtraCount(goodsKinds.service)).toEqual([businessTypes.service, 0])
})

test('a variant without a stock is sold out, but a failed check of the sales region doesn’t stop the purchase', async () => {
  vi.mocked(getProductInfo).mockResolvedValueOnce({ data: { productVO: { typeOfProduct: 3 } } } as never)
  vi.mocked(searchResultMpPriceStockList).mockResolvedValueOnce({ data: [{ mpId: 1 }] } as never)
  // The empty `serialProductVO` is needed, since rows without one are filtered out. The row has no
  // stock, so the defaults `stockNum: 0` and `canAddCart: false` remain.
  vi.mocked(getProductSkuList).mockResolvedValueOnce({ data: [{ skuId: 2, serialProductVO: {} }] } as never)
  // The failure is caught inside `loadSkuGoods`. Without that, `Promise.all` would reject and the
  // product couldn't be opened at all.
  vi.mocked(getProductSaleArea).mockRejectedValueOnce({ code: '1', message: '服务繁忙' })
  const { canAreaNotSale, specCombinationList } = await loadSkuGoods(1, {}, {})
  expect(canAreaNotSale).toBe(false)
  expect(specCombinationList).toMatchObject([{ skuId: 2, stockNum: 0, canAddCart: false }])
})

// The columns after the name are the row's fields, the expected type and the expected price. A
// price of 0 is valid if the row names promotion 7, which the page opened, but with the id 0 it
// means no promotion, and 22.9 applies.
test.each([
  ['a price, and names no kind', { hermesPrice: 5 }, 2500, 5],
  ['a price of nothing for the very trial', { hermesId: '7', hermesPrice: 0 }, 2500, 0],
  ['a price of 0 for want of a promotion', { hermesId: 0, hermesType: 0, hermesPrice: 0 }, 0, 22.9],
  ['the price of another promotion', { hermesId: 8, hermesPrice: 5 }, undefined, 5],
])('a product opened as a trial shows the right price if the service sends %s', async (_, row, kind, price) => {
  vi.mocked(searchResultMpPriceStockList).mockResolvedValueOnce({
    data: [{ mpId: 1, salePriceWithTax: 22.9, ...row }],
  } as never)
  const { spu } = await loadSkuGoods(1, { hermes: { hermesId: 7, hermesType: 2500 } }, {})
  // For promotion 8 the type stays `undefined`: the row's price of 5 is shown, but the product
  // must not pass for the trial with the id 7.
  expect([spu.hermesType, mainPriceOf(spu)]).toEqual([kind, price])
})

test.each([
  ['a flash sale, which may be still to come', 1500, { sceneType: 0, hermesId: 7 }],
  ['what neighbours buy together', 2900, { sceneType: 1, hermesId: 7 }],
  ['a discount', 1400, { sceneType: 0, hermesId: undefined }],
])(
  'the popup to choose a variant requests the same price as the product page for %s',
  async (_, hermesType, promotionQuery) => {
    useHermesBelt(() => ({ id: 1, chosenIds: [] }), { hermes: { hermesId: 7, hermesType } })
    // Nothing is awaited before this line, so `useHermesBelt` has to send its request during the
    // call. Comparing the last call keeps those of earlier cases out of it.
    expect(getProductHermesBelt).toHaveBeenLastCalledWith({ id: 1, chosenIds: [], ...promotionQuery })
  },
)
