/*
 * Checks the order requests from the buyer's side: lists, counts and details, deleting, later
 * receipt, payment on delivery and pickup codes. Orders are usually found by the operations they
 * offer, not by fixed codes, so the tests depend on the starting data having such orders. Where a
 * response lacks a fact, the test looks the order up in the world. Time passes only by moving the
 * sandbox's clock.
 */
import { expect, test } from 'vitest'
import type { OrderRecord } from '@/api/my-order'
import { logInMember, type Shopper } from '../testing'
import { day, finishOrder, productByName, moveClock, orderByCode, orderStatus, shipOrder, type Order } from '../world'

const path = '/oms-api/frontapi/myorder'
const excludeOrderSourceList = '17,7'

/**
 * The large page is meant to hold all of a member's orders at once, since the tests compare whole
 * lists. The query comes last and can replace the defaults.
 */
const loadOrders = async (shopper: Shopper, query = {}): Promise<OrderRecord[]> =>
  (await shopper.get(`${path}/query/list`, { itemsPerPage: 100, excludeOrderSourceList, ...query })).data
const loadOrderDetail = async (shopper: Shopper, orderCode: string): Promise<OrderRecord> =>
  (await shopper.get(`${path}/detail/get`, { orderCode })).data

test('the tabs, counts, list rows and details of orders agree', async () => {
  const shopper = await logInMember()
  const all = await loadOrders(shopper)
  expect(all.length).toBeGreaterThan(40)
  const { data: counts } = await shopper.get(`${path}/count/get`, { excludeOrderSourceList })
  // The keys are the status codes that the list takes as its filter, paired with the badge that
  // has to show the same number.
  const tabs = { 1010: counts.unPay, 1050: counts.unDelivery, 1060: counts.unReceive }
  for (const [orderStatus, count] of Object.entries(tabs)) {
    const rows = await loadOrders(shopper, { orderStatus })
    // Filtering by the service must give the same rows in the same order as filtering the full
    // list here.
    expect(rows).toEqual(all.filter((row) => String(row.orderStatus) === orderStatus))
    expect(rows).toHaveLength(count)
    expect(count).toBeGreaterThan(0)
  }
  // These fields belong to list rows or sit elsewhere in the details, so they are left out of the
  // direct comparison. The status text and the end of the countdown are compared with the header
  // below.
  const ofRows = ['allItems', 'deliveryVO', 'orderStatusStr', 'countDownType', 'countDownEndTimeStr']
  for (const row of all) {
    const { headerVO, ...own } = await loadOrderDetail(shopper, row.orderCode)
    expect(own).toMatchObject(Object.fromEntries(Object.entries(row).filter(([field]) => !ofRows.includes(field))))
    const { orderStatus, orderStatusStr, countDownEndTimeStr } = row
    expect(headerVO).toMatchObject({ orderStatus, orderStatusStr })
    // This also covers orders without a countdown, where both sides must be undefined.
    expect(headerVO!.countDownEndTimeStr).toBe(countDownEndTimeStr)
  }
})

test('the number of goods to review matches the review centre, even after their order is deleted', async () => {
  const shopper = await logInMember()
  // The order must offer both operations: reviewing, so that it counts in the review centre, and
  // deleting, so that the next step succeeds.
  const { orderCode } = (await loadOrders(shopper)).find(
    ({ operations }) => operations.canReview?.display && operations.canDelete?.display,
  )!
  expect((await shopper.post(`${path}/order/delete`, { orderCode })).code).toBe('0')
  const { data: rows } = await shopper.get('/social-web/frontapi/mycomment/awaiting/list', { page: 1, limit: 100 })
  expect(rows.some((row: { orderCode: string }) => row.orderCode === orderCode)).toBe(true)
  // The two queries ask for different kinds of orders, yet both must give the same number, because
  // reviews are counted over all of a member's orders.
  const queries: Record<string, string>[] = [{ excludeOrderSourceList }, { orderSourceList: '17' }]
  for (const query of queries) expect((await shopper.get(`${path}/count/get`, query)).data.unEvaluate).toBe(rows.length)
})

test('bought goods are listed separately for mall orders and scanned purchases, even after the order is deleted', async () => {
  const shopper = await logInMember()
  const loadBoughtGoods = async (query: Record<string, string>): Promise<{ orderCode: string }[]> =>
    (await shopper.get(`${path}/product/bought/list`, { page: 1, limit: 200, ...query })).data
  const [mall, scanned] = [
    await loadBoughtGoods({ excludeOrderSourceList }),
    await loadBoughtGoods({ orderSourceList: '7' }),
  ]
  // The rows do not tell the source of their order, so it is read from the world.
  const orderSourcesOf = (rows: { orderCode: string }[]) => rows.map(({ orderCode }) => orderByCode(orderCode)!.source)
  expect(orderSourcesOf(mall).filter((source) => source === 7 || source === 17)).toEqual([])
  expect(new Set(orderSourcesOf(scanned))).toEqual(new Set([7]))
  const [{ orderCode }] = scanned
  expect((await shopper.post(`${path}/order/delete`, { orderCode })).code).toBe('0')
  // The whole list must be unchanged, including the row of the order that was just deleted.
  expect(await loadBoughtGoods({ orderSourceList: '7' })).toEqual(scanned)
})

test('a shipped order is received automatically, or a week later if the buyer has extended the time', async () => {
  const shopper = await logInMember()
  const sent = (await loadOrders(shopper, { orderStatus: 1060 })).filter(
    ({ operations }) => operations.canDelayReceive?.display,
  )
  // Two such orders are needed: the first is extended, and the other shows what happens without an
  // extension.
  const [{ orderCode }, other] = sent
  // The 999 days must have no effect. If the service used them, the order would not be received by
  // the end of this test.
  const delayReceipt = () => shopper.post(`${path}/delayReceiveDays/update`, { orderCode, delayReceiveDays: 999 })
  expect((await delayReceipt()).code).toBe('0')
  expect((await delayReceipt()).code).not.toBe('0')
  expect((await loadOrderDetail(shopper, orderCode)).operations.canDelayReceive?.display).toBe(false)
  // After 11 days only the order without an extension is received. After 7 more, 18 in all, the
  // extended one is received too.
  moveClock(11 * day)
  expect((await loadOrderDetail(shopper, other.orderCode)).orderStatus).toBe(1999)
  expect((await loadOrderDetail(shopper, orderCode)).orderStatus).toBe(1060)
  moveClock(7 * day)
  expect((await loadOrderDetail(shopper, orderCode)).orderStatus).toBe(1999)
})

test('an order with payment on delivery can be cancelled until it is shipped, and counts as paid once it is received', async () => {
  const shopper = await logInMember()
  const checkout = '/frontier-trade-web/frontapi/checkout'
  // The three requests share one checkout session and must run in this order. The result is the
  // world's own order, so the test sees later changes without loading it again.
  const placeOrderToPayOnDelivery = async () => {
    const mpList = [{ storeMpId: productByName('手工拉面').skus[0].id, num: 1 }]
    const { sessionId } = (await shopper.post(`${checkout}/initorder/post`, { businessType: 10, mpList })).data
    await shopper.post(`${checkout}/user/payType/update`, { sessionId, payType: 2 })
    return orderByCode((await shopper.post(`${checkout}/submitorder/post`, { sessionId })).data.orderCode)!
  }
  const requestCancellation = ({ code }: Order) =>
    shopper.post('/oms-api/frontapi/myorder/order/cancel/update', { orderCode: code, orderCancelReasonId: 1 })
  const [first, second] = [await placeOrderToPayOnDelivery(), await placeOrderToPayOnDelivery()]
  expect((await requestCancellation(first)).code).toBe('0')
  expect(first.status).toBe(orderStatus.cancelled)
  shipOrder(second)
  expect((await requestCancellation(second)).code).not.toBe('0')
  // Shipping alone must not count as payment. Only finishing the order sets the time, and it must
  // equal the time of completion.
  expect(second.paidAt).toBeUndefined()
  finishOrder(second)
  expect(second.paidAt).toBe(second.doneAt)
})

test('the pickup code of an order is shown only to its buyer', async () => {
  const shopper = await logInMember()
  const { orderCode } = (await loadOrders(shopper)).find(({ operations }) => operations.canViewCoupon?.display)!
  const loadPickupCodes = (user: Shopper) => user.get(`${path}/query/code/info`, { orderCode })
  const { data } = await loadPickupCodes(shopper)
  expect(data).toMatchObject({ reasonType: '0', list: [{ verificationCode: expect.stringMatching(/^\d{16}$/) }] })
  // Asking again must return the same codes, not create new ones.
  expect((await loadPickupCodes(shopper)).data).toEqual(data)
  expect((await loadPickupCodes(await logInMember('13900000000'))).code).not.toBe('0')
  // The buyer cannot confirm receipt of goods still waiting for pickup, and the refused request
  // must leave the status as it was.
  expect((await shopper.post(`${path}/order/confirm/update`, { orderCode })).code).not.toBe('0')
  expect(orderByCode(orderCode)!.status).toBe(1060)
})
