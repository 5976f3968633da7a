/*
 * Checks what the loaders for sale areas and prices send and return, with `get` and `send`
 * replaced so that nothing reaches the network. The first test passes an address through the map
 * lookup and reads the resulting query from the last `get`. The second gives both price loaders
 * the same kind of row and reads what they leave in it.
 */
import { expect, test, vi } from 'vitest'
import { withCoordinatesInTime } from './map'
import { getProductSaleArea, searchResultMpPriceStockList } from './price'
import { getProductSkuList } from './product'
import type { PositionInfo } from './types'

const get = vi.hoisted(() => vi.fn<(url: string, data: object) => Promise<object>>().mockResolvedValue({ code: '0' }))
const send = vi.hoisted(() => vi.fn<() => Promise<object>>())
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get } }))
vi.mock('@/kit/http', () => ({ send }))

const loadSaleArea = async (place: PositionInfo) => getProductSaleArea({ mpId: 1 }, await withCoordinatesInTime(place))
const home = { regionCode: 310104, cityName: '上海市', detailAddress: '天平路320弄' }

test('the check whether a saved address is in the sale area sends its coordinates, as soon as the map finds them', async () => {
  send.mockRejectedValueOnce(new Error('no network'))
  await loadSaleArea(home)
  expect(get.mock.lastCall?.[1]).toEqual({ mpId: 1, areaCode: 310104, latitude: undefined, longitude: undefined })

  send.mockResolvedValue({ data: { status: 0, result: { location: { lat: 31.18, lng: 121.43 } } } })
  await Promise.all([loadSaleArea(home), loadSaleArea(home)])
  expect(get.mock.lastCall?.[1]).toEqual({ mpId: 1, areaCode: 310104, latitude: 31.18, longitude: 121.43 })
  // The failed lookup counts as one call, and the two parallel loads share the other. A failure
  // must therefore not be remembered.
  expect(send).toHaveBeenCalledTimes(2)
})

test.each([
  ['product', searchResultMpPriceStockList],
  ['variant', getProductSkuList],
])('a %s has a price in points only in the points mall', async (_, load) => {
  // Builds a new row for each call, since the loaders clear `pointPriceVO` in the row itself. A
  // shared row would reach the third call already cleared.
  get.mockImplementation(async () => ({ code: '0', data: [{ mpId: 1, pointPriceVO: { point: 500, amount: 0 } }] }))
  const loadPointPrice = async (pricingMethod?: 1 | 2) =>
    (await load({ ids: [1], pricingMethod })).data[0].pointPriceVO?.point
  expect([await loadPointPrice(2), await loadPointPrice(1), await loadPointPrice()]).toEqual([
    500,
    undefined,
    undefined,
  ])
})
