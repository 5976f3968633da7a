import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { liveProductInfo } from '@/api/live-room'
import { getPricesOfRows } from '@/api/price'
import { mainPrice } from '@/utils/goods-price'
import { useLiveGoods } from './use-live-goods'

vi.mock('@/api/live-room', () => ({ liveProductInfo: vi.fn() }))
vi.mock('@/api/price', () => ({ getPricesOfRows: vi.fn() }))

test('a refused list says why until it comes, and a promotion that costs 0 is none', async () => {
  vi.mocked(liveProductInfo).mockRejectedValueOnce({ code: '1', message: '本场商品已下架' })
  const { productList, refusal, reload } = effectScope().run(() => useLiveGoods(() => 8001))!
  await reload()
  expect([productList.value, refusal.value]).toEqual([undefined, '本场商品已下架'])

  const goods = [{ mpId: 1, mpName: '草莓', pictureUrl: '' }]
  vi.mocked(liveProductInfo).mockResolvedValue({ code: '0', data: goods })
  vi.mocked(getPricesOfRows).mockResolvedValue({
    code: '0',
    data: [{ mpId: '1', hermesPrice: 0, salePriceWithTax: 12.4 }],
  })
  await reload()
  expect([productList.value?.map(mainPrice), refusal.value]).toEqual([[12.4], undefined])
})
