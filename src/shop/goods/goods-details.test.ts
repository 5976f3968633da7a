/*
 * Lets a promotion end under a fake clock and checks that prices are requested only for the goods
 * concerned. The response is then merged into the reactive rows, whose price lines are compared.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, reactive } from 'vue'
import { searchResultMpPriceStockList, type MpPriceStock } from '@/api/price'
import { formatTime } from '@/utils/server-time'
import { priceLineOf } from '@/utils/goods-price'
import { usePromotionPriceReload } from './goods-details'
import type { GoodsRow } from './goods-settings'

// Replaces only the price request and keeps the module's other exports real.
vi.mock('@/api/price', async (load) => ({ ...(await load<object>()), searchResultMpPriceStockList: vi.fn() }))

beforeEach(() => vi.useFakeTimers({ now: Date.parse('2024-05-01T02:00:00Z') }))
afterEach(() => vi.useRealTimers())

test('when a sale ends while the list is open, only its goods get their usual price back', async () => {
  const inSale = {
    productPriceSale: 8,
    hermesPrice: 8,
    hermesPriceTag: '秒杀价',
    hermesStatus: 4,
    salePriceWithTax: 10,
    canAddCart: true,
  }
  const rows = reactive([
    { mpId: 1, ...inSale, hermesEndTime: formatTime(Date.now() + 5000) },
    { mpId: 2, ...inSale, hermesEndTime: formatTime(Date.now() + 60_000) },
  ]) as unknown as GoodsRow[]
  // The service leaves out the promotion's fields when there is no promotion.
  vi.mocked(searchResultMpPriceStockList).mockResolvedValue({
    code: '0',
    data: [{ mpId: 1, salePriceWithTax: 10 } as MpPriceStock],
  })
  // The scope holds the composable's effects outside a component, so that `stop` can end them.
  const scope = effectScope()
  scope.run(() => usePromotionPriceReload(() => rows))
  // After 30 seconds the first promotion, of 5 seconds, is over, and the second, of 60, still
  // runs.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(searchResultMpPriceStockList).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ ids: [1] }))
  expect(rows.map((row) => priceLineOf(row, { hermesTag: true }))).toMatchObject([
    { main: 10, tag: undefined },
    { main: 8, tag: '秒杀价' },
  ])
  // The response lacks `canAddCart`, and `emptyPromotionFields` doesn't clear it, so the old value
  // stays.
  expect(rows.map(({ canAddCart }) => canAddCart)).toEqual([true, true])
  scope.stop()
})
