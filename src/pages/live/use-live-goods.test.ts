/*
 * Checks how the goods of a live room combine a product list with separately requested prices, and
 * what failures and reloads leave on screen. Both requests are mocked, so each test decides what
 * arrives and when. The composable runs in an effect scope because no component surrounds it, and
 * the last test mounts a product component to read its labels.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { liveProductInfo } from '@/api/live-room'
import { searchResultMpPriceStockList } from '@/api/price'
import { mainPriceOf } from '@/utils/goods-price'
import nliveProduct from './components/nliveProduct.vue'
import { useLiveGoods } from './use-live-goods'

vi.mock('@/api/live-room', () => ({ liveProductInfo: vi.fn() }))
vi.mock('@/api/price', async (load) => ({ ...(await load<object>()), searchResultMpPriceStockList: vi.fn() }))

test('the goods of a live room show the reason of a refusal until they load, and ignore a promotion price of 0', async () => {
  vi.mocked(liveProductInfo).mockRejectedValueOnce({ code: '1', message: '本场商品已下架' })
  const { productList, refusal, reload } = effectScope().run(() => useLiveGoods(() => 8001))!
  await reload()
  expect([productList.value, refusal.value]).toEqual([undefined, '本场商品已下架'])

  const goods = [{ mpId: 1, mpName: '草莓', pictureUrl: '' }]
  vi.mocked(liveProductInfo).mockResolvedValue({ code: '0', data: goods })
  // The price row has the id as text and the product as a number. They still match, since prices
  // are stored and looked up under `String(mpId)`.
  vi.mocked(searchResultMpPriceStockList).mockResolvedValue({
    code: '0',
    data: [{ mpId: '1', hermesPrice: 0, salePriceWithTax: 12.4, canAddCart: 1 }],
  })
  await reload()
  expect([productList.value?.map(mainPriceOf), refusal.value]).toEqual([[12.4], undefined])

  // Reloaded goods replace the old ones at once, but keep the old prices until the new ones arrive.
  vi.mocked(liveProductInfo).mockResolvedValue({ code: '0', data: [{ mpId: 1, mpName: '' }] })
  // This price request never settles, so awaiting `reload` would hang. Flushing promises lets just
  // the goods response through.
  vi.mocked(searchResultMpPriceStockList).mockReturnValue(new Promise(() => {}))
  void reload()
  await flushPromises()
  expect(productList.value).toEqual([expect.not.objectContaining({ mpName: '草莓' })])
  expect(productList.value?.map(mainPriceOf)).toEqual([12.4])
})

test.each([
  [{ hermesSubType: 1502, hermesTotalStockNum: 100, hermesStockNum: 25 }, ['剩25件', '秒杀价']],
  [{ hermesTotalStockNum: 100, hermesStockNum: 25, limitRule: 0 }, ['个人限购25件']],
  [{ hermesSubType: 1401, hermesTotalStockNum: 100, hermesStockNum: 25 }, ['折扣价']],
  [{ hermesSubType: 1902, memberPrice: 8 }, ['预售', '预售价']],
  [{ hermesSubType: 1502, memberPrice: 8 }, ['会员价']],
])(
  'the goods of a live room show the label of their promotion, even if it comes in a separate row: %o',
  async (price, labels) => {
    vi.mocked(liveProductInfo).mockResolvedValue({ code: '0', data: [{ mpId: 1, mpName: '草莓' }] })
    // Rows with the same `mpId` are merged and later fields win: the first row gives the price 9,
    // the second the sub-type, such as 1502, which becomes type 1500.
    const data = [
      { mpId: 1, hermesId: 5, hermesPrice: 9, salePriceWithTax: 12, canAddCart: 1 },
      { mpId: 1, canAddCart: 1, ...price },
    ]
    vi.mocked(searchResultMpPriceStockList).mockResolvedValue({ code: '0', data })
    const { productList, reload } = effectScope().run(() => useLiveGoods(() => 8001))!
    await reload()
    const text = mount(nliveProduct, { props: { product: productList.value![0] } }).text()
    // The lookahead keeps 预售 apart from 预售价, which `..价` matches as a whole.
    expect(text.match(/剩\d+件|个人限购\d+件|预售(?!价)|..价/g)).toEqual(labels)
  },
)
