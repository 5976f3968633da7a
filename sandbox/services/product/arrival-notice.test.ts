/*
 * Checks arrival notices through the service's routes, from the request for a notice to the
 * message after restocking. The first test follows one sold-out product and restocks it by an HTTP
 * call; the second calls `restockAndNotify` directly and compares product and variant ids. Both
 * read the in-app entry, the second row of the notice list, to see whether a notice is still
 * waiting.
 */
import { expect, it } from 'vitest'
import { app } from '../../app'
import { logInOrRegister, origin } from '../../testing'
import { productAndSkuById, restockAndNotify, exampleProductIds } from '../../world'

it('an arrival notice needs the member’s own mobile number, and sends one message when the goods are back', async () => {
  const mobile = '13912340005'
  const shopper = await logInOrRegister(mobile)
  const [notice, ids] = ['/back-product-web/frontapi/productarrivalnotice/imStockAlarm', exampleProductIds.soldOut]
  const loadStock = async () =>
    (await shopper.get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids })).data[0].stockNum
  const requestNotice = (pushMobile: string) =>
    shopper.post(`${notice}/add`, {
      merchantProductId: ids,
      pushList: [
        { pushType: 1, pushMobile, isAvailable: 1 },
        { pushType: 3, isAvailable: 1 },
      ],
    })
  const loadUnreadCount = async () => (await shopper.get('/social-web/frontapi/news/summary/get')).data.unReadMsgCount
  // The count is taken before the request, so the test measures one new message and doesn't depend
  // on messages that the shopper already has.
  const before = await loadUnreadCount()

  expect(await loadStock()).toBe(0)
  expect((await requestNotice('13800000000')).code).not.toBe('0')
  expect((await requestNotice(mobile)).code).toBe('0')
  expect((await shopper.get(`${notice}/list`, { mpId: ids })).data[1].isAvailable).toBe(1)

  // Restocking twice shows that the notice is used up: the first arrival sends the message, and
  // the second must not add another.
  for (let time = 0; time < 2; time++)
    await app.request(`${origin}/sandbox/arrivals/${ids}/补货并通知`, { method: 'POST' })
  expect(await loadStock()).toBeGreaterThan(0)
  expect(await loadUnreadCount()).toBe(before + 1)
  expect((await shopper.get(`${notice}/list`, { mpId: ids })).data[1].isAvailable).toBe(0)
})

it('restocking notifies shoppers who wait for the product or its variant, but not for another variant', async () => {
  const { id, skus } = productAndSkuById(exampleProductIds.threeOptions)!.product
  const shopper = await logInOrRegister('13912340006')
  // The result is true if the in-app notice is no longer set after the restock. Each call adds its
  // own notice first, so the three checks below can share one shopper.
  const isNotifiedAfterRestock = async (waitsFor: number, comesBack: number) => {
    const pushList = [{ pushType: 3, isAvailable: 1 }]
    const notices = '/back-product-web/frontapi/productarrivalnotice/imStockAlarm'
    await shopper.post(`${notices}/add`, { merchantProductId: waitsFor, pushList })
    restockAndNotify(comesBack)
    return !(await shopper.get(`${notices}/list`, { mpId: waitsFor })).data[1].isAvailable
  }
  expect(await isNotifiedAfterRestock(skus[0].id, id)).toBe(true)
  expect(await isNotifiedAfterRestock(id, skus[0].id)).toBe(true)
  expect(await isNotifiedAfterRestock(skus[0].id, skus[1].id)).toBe(false)
})
