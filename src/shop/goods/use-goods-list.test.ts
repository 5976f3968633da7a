/*
 * Runs `usePricedGoodsList` without a component and checks the prices its rows show after failed
 * requests, a change of region and the end of a sale. `openList` supplies fixed rows, while
 * `refusePrices` and `mockPriceResponse` set how the price service answers from then on. An answer
 * must therefore be set before the step that triggers the request.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { hermesStatuses } from '@/api/codes/promotion'
import { searchResultMpPriceStockList, type MpPriceStock } from '@/api/price'
import { getMapInfo, setMapInfo } from '@/store/shop'
import { formatAmount } from '@/utils/amounts'
import { mainPriceOf } from '@/utils/goods-price'
import { formatTime } from '@/utils/server-time'
import { usePricedGoodsList } from './use-goods-list'

vi.mock('@/api/price', async (load) => ({ ...(await load<object>()), searchResultMpPriceStockList: vi.fn() }))

// The fake clock covers `Date.now()` as well as timers, so a sale's end and the timer that waits
// for it agree.
beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/** Opens a list in which product 1 comes with a price and product 2 without one. */
async function openList() {
  const ownPrice = { salePriceWithTax: 12 }
  // The scope owns the list's watchers as a component would, and `close` stops them so that they
  // don't react in the next test.
  const scope = effectScope()
  const list = scope.run(() => usePricedGoodsList(async () => ({ data: [{ mpId: 1, ...ownPrice }, { mpId: 2 }] })))!
  await flushPromises()
  const shownPrices = () => list.items.map((row) => formatAmount(mainPriceOf(row)))
  return { list, shownPrices, close: () => scope.stop() }
}

const refusePrices = () => vi.mocked(searchResultMpPriceStockList).mockRejectedValue({ code: '1', message: '系统繁忙' })
/**
 * `pricedIn` repeats the requested area. Rows without it don't count as priced, and their prices
 * wouldn't be kept on a reload.
 */
const mockPriceResponse = (price: Partial<MpPriceStock>) =>
  vi.mocked(searchResultMpPriceStockList).mockImplementation(async ({ ids, areaCode: pricedIn }) => ({
    code: '0',
    data: ids.map((mpId) => ({ mpId, pricedIn, canAddCart: true, ...price })),
  }))

test('goods keep their last price if new ones fail to load, but not in another region', async () => {
  refusePrices()
  const { list, shownPrices, close } = await openList()
  // Product 1 falls back to the price from the list's own service, and product 2 has none to fall
  // back to.
  expect(shownPrices()).toEqual(['12.00', '--'])

  mockPriceResponse({ salePriceWithTax: 10 })
  await list.reload()
  await flushPromises()
  expect(shownPrices()).toEqual(['10.00', '10.00'])

  // The list's own service still says 12 for product 1, so 10.00 proves that the last loaded price
  // wins.
  refusePrices()
  await list.reload()
  await flushPromises()
  expect(shownPrices()).toEqual(['10.00', '10.00'])

  // The change of region reloads the list by itself. Prices are still refused, and those of the
  // old region must disappear rather than stay.
  setMapInfo({ ...getMapInfo(), regionCode: 330106 })
  await flushPromises()
  expect(shownPrices()).toEqual(['--', '--'])
  close()
})

test('goods get their usual price back when their sale ends', async () => {
  const ends = formatTime(Date.now() + 60_000)
  mockPriceResponse({ hermesPrice: 8, salePriceWithTax: 10, hermesStatus: hermesStatuses.running, hermesEndTime: ends })
  const { shownPrices, close } = await openList()
  expect(shownPrices()).toEqual(['8.00', '8.00'])
  mockPriceResponse({ salePriceWithTax: 10 })
  // Passes the end of the sale, 60 seconds after the start, by one second. The async variant also
  // lets the promises of the new price request settle.
  await vi.advanceTimersByTimeAsync(61_000)
  expect(shownPrices()).toEqual(['10.00', '10.00'])
  close()
})
