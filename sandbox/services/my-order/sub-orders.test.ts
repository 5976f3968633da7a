/*
 * Takes orders, most of them with goods from two stores, through payment, shipping, pickup, refund
 * and invoice. The shopper's side uses the shop's own services, and the operator's side presses
 * buttons of the sandbox by their names. A test usually buys with buyAndPay, moves the order on
 * with pressOperatorButton and reads the result with loadOrderDetail. Each store's part has its
 * own delivery, refunds and invoice, while the order has a single status, and most checks are
 * about how the two fit together. Some tests change the stored order directly to reach a special
 * state.
 */
import { expect, test, vi } from 'vitest'
import type { OrderRecord } from '@/api/my-order'
import { app } from '../../app'
import { logInMember, origin, type Shopper } from '../../testing'
import {
  combosOf,
  day,
  productByName,
  moveClock,
  nearbyProducts,
  now,
  orderByCode,
  payOrder,
  timeText,
  type Product,
} from '../../world'

const orders = '/oms-api/frontapi/myorder'
const checkout = '/frontier-trade-web/frontapi/checkout'
const returns = '/oms-api/frontapi/myreverseordercenter'

/** Buys and pays for one piece of each product. `code` is the kind of delivery for the last store. */
async function buyAndPay(shopper: Shopper, goods: Product[], code?: string) {
  const mpList = goods.map(({ skus: [sku] }) => ({ storeMpId: sku.id, num: 1 }))
  const given = { businessType: 10, mpList, userAddressId: 1 }
  const record = (await shopper.post(`${checkout}/initorder/post`, given)).data
  const { sessionId } = record
  // With several stores the record has a child for each, and the last one is used. With a single
  // store there are no children, and the record itself is the order.
  const { orderId, deliveryList } = record.children?.at(-1) ?? record
  const option = deliveryList.find((one: any) => one.code === code)
  // Without a matching option or without offered times, the date, the time and the pickup address
  // stay undefined. Otherwise the first one offered is taken.
  const [{ estimateDate, estimateTimeList } = {} as any] = option?.estimateDateTimeList ?? []
  const estimateStartTime = estimateTimeList?.[0].beginTime
  const pickupAddressId = option?.pickupAddressList?.[0].id
  const chosen = { sessionId, orderId, code, estimateDate, estimateStartTime, pickupAddressId }
  if (code) await shopper.post(`${checkout}/user/delivery/update`, chosen)
  const time = { sessionId, serviceDate: timeText(now() + day).slice(0, 10), serviceTimeStart: '14:00' }
  // Every item gets a service time of 14:00 tomorrow, whether or not it is a service. The answers
  // aren't looked at.
  for (const { itemId } of record.mpList)
    await shopper.post(`${checkout}/user/service/date/update`, { ...time, itemId })
  const { orderCode } = (await shopper.post(`${checkout}/submitorder/post`, { sessionId })).data
  // Payment is made directly in the sandbox's data, without a payment call.
  payOrder(orderByCode(orderCode)!)
  return orderCode as string
}

const loadOrderDetail = async (shopper: Shopper, orderCode: string): Promise<OrderRecord> =>
  (await shopper.get(`${orders}/detail/get`, { orderCode })).data
/**
 * The result keeps the order of the keys in operations, so the lists expected below depend on that
 * order as well.
 */
const shownButtonsOf = ({ operations }: OrderRecord) =>
  Object.entries(operations).flatMap(([key, { display }]) => (display && key !== 'canAfterSale' ? key : []))
const loadPickupCodes = async (shopper: Shopper, orderCode: string) =>
  (await shopper.get(`${orders}/query/code/info`, { orderCode })).data
/**
 * The path is the kind of record, its code and the button's name. The parts are encoded because
 * the names are Chinese. The answer isn't checked here, so a button that did nothing shows up only
 * in a later expectation.
 */
const pressOperatorButton = (...path: string[]) =>
  app.request(`${origin}/sandbox/${path.map(encodeURIComponent).join('/')}`, { method: 'POST' })
/**
 * Gives one list of return types for each item, across all stores: [[1], [2, 3, 4]] means that the
 * first item allows only type 1.
 */
const availableReturnTypesOf = ({ orders }: OrderRecord) =>
  orders.flatMap(({ items }) => items.map((item) => item.supportedReturnTypes!.map(({ type }) => type)))

/**
 * The pan and the trousers are sold by different stores, and the third product is a service used
 * in a store.
 */
const [pan, trousers, care] = ['麦饭石不粘平底锅', '直筒牛仔裤', '头皮舒缓护理'].map(productByName)

test('of an order from two stores, one parcel goes to the address and the other is handed out at a pickup point', async () => {
  const shopper = await logInMember()
  const orderCode = await buyAndPay(shopper, [pan, trousers], '25')
  const paid = await loadOrderDetail(shopper, orderCode)
  // The delivery kind 25 was chosen for the last store only, so the pickup point belongs to the
  // second part.
  const point = paid.orders[1].orderCommunityGroupon!
  expect(paid).toMatchObject({ fullGoodReceiverAddress: expect.stringContaining('世纪大道') })
  // The order as a whole names neither a pickup address nor an order type, because its two parts
  // are delivered in different ways.
  expect([paid.pickupAddressName, paid.headerVO!.orderType]).toEqual([undefined, undefined])
  expect(paid.orders.map(({ orderDeliveryMethod }) => orderDeliveryMethod)).toEqual([
    expect.stringMatching(/^普通快递 .*待发货$/),
    '自提点自提，待发货',
  ])

  // A store's name before the action ships the goods of that store alone.
  await pressOperatorButton('orders', orderCode, `${paid.orders[1].storeName}发货`)
  const half = await loadOrderDetail(shopper, orderCode)
  // The status stays at 1050 until the other store has shipped too; only the text tells that a
  // part is on its way.
  expect([half.orderStatus, half.headerVO!.orderStatusStr]).toEqual([1050, '部分发货'])
  // The pan is unshipped and allows only type 1, while the shipped trousers allow types 2 to 4.
  expect(availableReturnTypesOf(half)).toEqual([[1], [2, 3, 4]])
  expect(shownButtonsOf(half)).toEqual(['canViewCoupon', 'canQueryShipping', 'canRecart', 'canUpdateAddress'])
  // The trousers are sent but haven't reached the pickup point, so there is no code to show yet.
  expect(await loadPickupCodes(shopper, orderCode)).toMatchObject({ reasonType: '1' })

  await pressOperatorButton('orders', orderCode, '发货')
  await pressOperatorButton('orders', orderCode, '签收')
  const parcels = (await shopper.get(`${orders}/package/list`, { orderCode })).data
  // The parcel for the pickup point was shipped first and is listed first. The one sent to the
  // shopper's address has no pickup address.
  expect(parcels.map((one: any) => one.fullGoodReceiverAddress)).toEqual([
    `${point.fullAddress} ${point.detailAddress}`,
    undefined,
  ])
  expect((await loadOrderDetail(shopper, orderCode)).orderStatus).toBe(1060)
  expect((await shopper.post(`${orders}/order/confirm/update`, { orderCode })).code).toBe('0')
  const received = await loadOrderDetail(shopper, orderCode)
  // Confirming the receipt doesn't cover the goods at the pickup point. The order stays at 1060,
  // with its pickup code on show, until they are handed out.
  expect([received.orderStatus, shownButtonsOf(received)]).toEqual([1060, ['canViewCoupon', 'canQueryShipping']])

  const { reasonType, list } = await loadPickupCodes(shopper, orderCode)
  expect([reasonType, list.length]).toEqual(['0', 1])
  await pressOperatorButton('pickups', list[0].verificationCode, '核销')
  expect((await loadOrderDetail(shopper, orderCode)).orderStatus).toBe(1999)
  expect(await loadPickupCodes(shopper, orderCode)).toMatchObject({ reasonType: '2' })

  const { data } = await shopper.get('/social-web/frontapi/news/message/list', { pageSize: 5 })
  // The messages about shipping are left out. The remaining two may come in either order, as
  // arrayContaining doesn't check it.
  const messages = data.data.filter(({ msgTitle }: any) => msgTitle !== '订单已发货').slice(0, 2)
  expect(messages.map(({ msgTitle, msgContent }: any) => [msgTitle, msgContent])).toEqual(
    expect.arrayContaining([
      ['订单已签收', expect.stringContaining(pan.name)],
      ['提货通知', expect.stringMatching(`${trousers.name}已到达${point.detailAddress}`)],
    ]),
  )
})

test('a combo belongs to the one store that sells it, and an order with broken data doesn’t hide the others', async () => {
  const shopper = await logInMember()
  const [tent, kite, torch] = ['全自动露营帐篷', '大型软体风筝', '强光露营手电'].map(productByName)
  // The test needs goods that are sold by another store outside the combo, or it would prove
  // nothing.
  expect(kite.storeId).not.toBe(tent.storeId)
  const { id: mainHermesId } = combosOf(tent).find(({ name }) => name === '营地随心配')!
  const children = [torch, kite].map(({ skus: [sku] }) => ({ storeMpId: sku.id, num: 1 }))
  const mpList = [{ storeMpId: tent.skus[0].id, num: 1, mainHermesId, children }]
  const given = { businessType: 10, mpList, userAddressId: 1 }
  const { sessionId } = (await shopper.post(`${checkout}/initorder/post`, given)).data
  const { orderCode } = (await shopper.post(`${checkout}/submitorder/post`, { sessionId })).data
  const order = orderByCode(orderCode)!
  payOrder(order)
  // The tent and the two goods chosen with it form one part with three items, although the kite's
  // own store is another one.
  expect((await loadOrderDetail(shopper, orderCode)).orders.map(({ items }) => items.length)).toEqual([3])

  // One line now names a store that has no part in this order. Shipping and delivery are still
  // carried out, and the order still counts in the number taken below.
  order.lines[1].storeId = kite.storeId
  for (const step of ['发货', '签收']) await pressOperatorButton('orders', orderCode, step)
  const listedOrderCount = async () => (await shopper.get(`${orders}/query/list`, { itemsPerPage: 100 })).data.length
  const all = await listedOrderCount()
  // Keeps the expected errors out of the test's output and records that they were reported.
  const errors = vi.spyOn(console, 'error').mockReturnValue()
  order.parts[0].storeId = 9999
  // The part's store is now changed as well, so this order drops out of the list, but only this
  // one.
  expect(await listedOrderCount()).toBe(all - 1)
  expect((await shopper.get(`${orders}/count/get`)).code).toBe('0')
  expect((await app.request(`${origin}/sandbox/`)).status).toBe(200)
  expect(errors).toHaveBeenCalled()
  errors.mockRestore()
})

test('an order counts as picked up when only goods with an open refund are left at the pickup point', async () => {
  const shopper = await logInMember()
  const orderCode = await buyAndPay(shopper, [pan, trousers, productByName('印花纯棉T恤')], '25')
  // The trousers and the T-shirt come from the same store, so the second part has two items.
  const [, { items }] = (await loadOrderDetail(shopper, orderCode)).orders
  const deliveryTextOfLastStore = async () => (await loadOrderDetail(shopper, orderCode)).orders[1].orderDeliveryMethod
  for (const step of ['发货', '签收']) await pressOperatorButton('orders', orderCode, step)
  expect(await deliveryTextOfLastStore()).toBe('自提点自提，待提货')
  const itemList = [{ soItemId: items[0].soItemId, returnProductItemNum: 1, returnReason: 1 }]
  await shopper.post(`${returns}/order/return/add`, { orderCode, type: 2, itemList })
  const [{ verificationCode, packageUrl, count }] = (await loadPickupCodes(shopper, orderCode)).list
  // The item with the open refund is left out, so the code covers one picture and one piece
  // instead of two.
  expect([packageUrl.length, count]).toEqual([1, 1])
  await pressOperatorButton('pickups', verificationCode, '核销')
  const { headerVO, operations } = await loadOrderDetail(shopper, orderCode)
  // The part counts as picked up although the item with the refund wasn't handed out, and the
  // button for the codes disappears.
  expect([await deliveryTextOfLastStore(), operations.canViewCoupon?.display]).toEqual(['自提点自提，已提货', false])
  expect(headerVO!.statusDescribe).not.toMatch('核销码')
})

test('an order to pick up in a store is finished only by its pickup code, not automatically', async () => {
  const shopper = await logInMember()
  const orderCode = await buyAndPay(shopper, [nearbyProducts.find(({ skus: [sku] }) => sku.price > 45)!], '24')
  expect(shownButtonsOf(await loadOrderDetail(shopper, orderCode))).toEqual(['canRecart'])
  await pressOperatorButton('orders', orderCode, '发货')
  // Other orders are finished by time alone, as the test with 11 days below shows. This one must
  // still wait at 1060 after 30 days.
  moveClock(30 * day)
  const ready = await loadOrderDetail(shopper, orderCode)
  expect([ready.orderStatus, shownButtonsOf(ready)]).toEqual([1060, ['canViewCoupon']])
  const { list } = await loadPickupCodes(shopper, orderCode)
  await pressOperatorButton('pickups', list[0].verificationCode, '核销')
  expect((await loadOrderDetail(shopper, orderCode)).orderStatus).toBe(1999)
})

test('an order that the store delivers shows the chosen delivery time', async () => {
  const shopper = await logInMember()
  const orderCode = await buyAndPay(shopper, [nearbyProducts.find(({ skus: [sku] }) => sku.price > 45)!], '23')
  const { orders: subOrders, switches } = await loadOrderDetail(shopper, orderCode)
  expect(switches!.showDelivery).toBe(true)
  // The time was picked by buyAndPay from the first offer. The pattern wants a date and a span
  // between two full hours.
  expect(subOrders[0].orderDeliveryMethod).toMatch(/^门店配送 \d{4}-\d\d-\d\d \d\d:00-\d\d:00$/)
})

test('a refund of one store’s unshipped goods doesn’t stop the delivery of the other store’s', async () => {
  const shopper = await logInMember()
  const orderCode = await buyAndPay(shopper, [productByName('玻璃密封罐'), productByName('手工拉面')])
  const { orders: subOrders, orderDeliveryFee } = await loadOrderDetail(shopper, orderCode)
  // The first store's goods are shipped and kept, and the second store's are refunded before they
  // are sent.
  const [kept, unwanted] = subOrders.map(({ items: [{ soItemId }] }) => soItemId)
  const applyForReturn = (type: number, soItemId: unknown) => {
    const itemList = [{ soItemId, returnProductItemNum: 1, returnReason: 1 }]
    return shopper.post(`${returns}/order/return/add`, { orderCode, type, itemList })
  }
  await pressOperatorButton('orders', orderCode, `${subOrders[0].storeName}发货`)
  const { orderDeliveryFee: freight } = await loadOrderDetail(shopper, orderCode)
  // Once one store has shipped, the order shows a smaller delivery fee that is still above zero.
  // This rest is the freight that the refund must pay back below.
  expect([freight! > 0, freight! < orderDeliveryFee!]).toEqual([true, true])
  // Type 1 is refused for shipped goods, and type 3 for goods that haven't been sent.
  expect((await applyForReturn(1, kept)).code).not.toBe('0')
  expect((await applyForReturn(3, unwanted)).code).not.toBe('0')
  const [id] = (await applyForReturn(1, unwanted)).data
  await pressOperatorButton('orders', orderCode, '发货')
  // The order still waits for its shipment, since the member could cancel the request for a refund.
  expect(await loadOrderDetail(shopper, orderCode)).toMatchObject({ orderStatus: 1050 })
  for (const step of ['同意', '退款']) await pressOperatorButton('returns', String(id), step)
  expect((await shopper.get(`${returns}/order/return/get`, { id })).data).toMatchObject({
    returnStatus: 4099,
    freight,
  })
  const left = await loadOrderDetail(shopper, orderCode)
  // With the refund paid, nothing is left to ship, so the order moves on to 1060 for the goods
  // that were kept.
  expect([left.orderStatus, left.orders[1].orderDeliveryMethod]).toEqual([1060, expect.stringMatching(/，已退款$/)])
  // Eleven days are enough for the order to be finished without a confirmation, despite the
  // refunded part.
  moveClock(11 * day)
  expect(await loadOrderDetail(shopper, orderCode)).toMatchObject({ orderStatus: 1999 })
})

/** Sends goods back and gets the refund. */
async function returnForRefund(shopper: Shopper, orderCode: string, soItemId: unknown) {
  const itemList = [{ soItemId, returnProductItemNum: 1, returnReason: 1, goodsReturnType: 1 }]
  const [id] = (await shopper.post(`${returns}/order/return/add`, { orderCode, type: 3, itemList })).data
  // The second button stands for the arrival of the returned goods and the payment in one step.
  for (const step of ['同意', '收货并退款']) await pressOperatorButton('returns', String(id), step)
}

test('an order is closed once all its goods are returned, and can’t be confirmed as received', async () => {
  const shopper = await logInMember()
  const orderCode = await buyAndPay(shopper, [pan, trousers])
  for (const step of ['发货', '签收']) await pressOperatorButton('orders', orderCode, step)
  const [first, last] = (await loadOrderDetail(shopper, orderCode)).orders.map(({ items }) => items[0].soItemId)
  await returnForRefund(shopper, orderCode, first)
  const half = await loadOrderDetail(shopper, orderCode)
  // The state is the text after the last comma, so the check doesn't depend on the way of delivery
  // before it.
  expect(half.orders.map(({ orderDeliveryMethod }) => orderDeliveryMethod!.split('，').at(-1))).toEqual([
    '已退款',
    '已发货',
  ])
  // One store's goods are still with the shopper, so the order stays open and can be confirmed.
  expect([half.orderStatus, half.operations.canConfirmReceive?.display]).toEqual([1060, true])
  await returnForRefund(shopper, orderCode, last)
  const { headerVO, operations } = await loadOrderDetail(shopper, orderCode)
  // With the last goods returned, the order closes with 9000 instead of 1999 and offers neither
  // confirmation nor invoice.
  expect(headerVO).toMatchObject({ orderStatus: 9000, statusDescribe: '商品已全部退款' })
  expect([operations.canConfirmReceive?.display, operations.canRequireInvoice?.display]).toEqual([false, false])
})

test('a store whose goods are refunded gets no invoice, and its issued invoice becomes void', async () => {
  const shopper = await logInMember()
  const orderCode = await buyAndPay(shopper, [productByName('玻璃密封罐'), productByName('手工拉面')])
  for (const step of ['发货', '签收']) await pressOperatorButton('orders', orderCode, step)
  const { orders: subOrders } = await loadOrderDetail(shopper, orderCode)
  const [first, last] = subOrders.map(({ items }) => items[0].soItemId)
  // This refund comes before the request for invoices, so the first store must be missing from the
  // list below.
  await returnForRefund(shopper, orderCode, first)
  await shopper.post(`${orders}/order/confirm/update`, { orderCode })
  const request = { invoiceType: 1, invoiceTitleType: 1, invoiceTitleContent: '小满', email: 'a@b.cn', orderCode }
  await shopper.post('/oms-api/frontapi/myinvoice/apply/add', request)
  const listedInvoices = async () =>
    (await shopper.get('/oms-api/frontapi/myinvoice/info/list')).data.filter((one: any) => one.orderCode === orderCode)
  const before = await listedInvoices()
  expect(before).toMatchObject([{ storeId: subOrders[1].storeId, invoiceStatusStr: '已提交' }])
  await pressOperatorButton('invoices', orderCode, '开票')
  // Issuing may change nothing but the status, which is why the earlier entry is spread into the
  // expected one.
  expect(await listedInvoices()).toEqual([{ ...before[0], invoiceStatusStr: '已开票' }])
  // The second refund comes after the invoice was issued. The invoice isn't removed but stays in
  // the list as void.
  await returnForRefund(shopper, orderCode, last)
  expect(await listedInvoices()).toEqual([{ ...before[0], invoiceStatusStr: '已作废' }])
  const { data: invoice } = await shopper.get('/oms-api/frontapi/myinvoice/info/get', { orderCode })
  expect(invoice.title).toMatch(/本发票作废$/)
})

test('invoices can be replaced only once every store has issued its own, and leave out refunded goods', async () => {
  const shopper = await logInMember()
  const orderCode = await buyAndPay(shopper, [pan, trousers])
  for (const step of ['发货', '签收', '完成']) await pressOperatorButton('orders', orderCode, step)
  const request = { invoiceType: 1, invoiceTitleType: 1, invoiceTitleContent: '小满', email: 'a@b.cn', orderCode }
  const requestInvoices = () => shopper.post('/oms-api/frontapi/myinvoice/apply/add', request)
  const invoiceStates = async () => {
    const { data } = await shopper.get('/oms-api/frontapi/myinvoice/info/list')
    const own = data.filter((one: any) => one.orderCode === orderCode)
    // Sorting makes the comparison independent of the order in which the invoices are listed.
    return own.map((one: any) => `${one.storeName}${one.invoiceStatusStr}`).toSorted()
  }
  const invoiceButtons = async () => {
    const { operations, invoiceValue } = await loadOrderDetail(shopper, orderCode)
    return { first: operations.canRequireInvoice?.display, other: operations.canReorderInvoice?.display, invoiceValue }
  }
  const { parts: subOrders } = orderByCode(orderCode)!
  const [one, two] = (await loadOrderDetail(shopper, orderCode)).orders.map(({ storeName }) => storeName)
  // The stored amounts are in hundredths of the unit that invoiceValue uses, so 12900 is compared
  // as 129.
  const [first, second] = subOrders.map(({ final }) => final! / 100)

  // Stored directly for one store, since a request through the service would cover both. This
  // gives an order in which only one store has issued its invoice.
  subOrders[0].invoice = request
  await pressOperatorButton('invoices', orderCode, '开票')
  // The first request is still open for the second store, and only its amount counts.
  expect(await invoiceButtons()).toEqual({ first: true, other: false, invoiceValue: second })
  await requestInvoices()
  expect(await invoiceStates()).toEqual([`${one}已开票`, `${two}已提交`].toSorted())
  // While an invoice is requested but not issued, neither button is shown and no amount is left.
  expect(await invoiceButtons()).toEqual({ first: false, other: false, invoiceValue: 0 })
  // The suffix 2 picks the invoice of the order's second part. Now both are issued, and a
  // replacement covers the sum.
  await pressOperatorButton('invoices', `${orderCode}-2`, '开票')
  expect(await invoiceButtons()).toEqual({ first: false, other: true, invoiceValue: first + second })

  await returnForRefund(shopper, orderCode, orderByCode(orderCode)!.lines[0].id)
  expect(await invoiceButtons()).toEqual({ first: false, other: true, invoiceValue: second })
  await requestInvoices()
  // The refunded store's invoice stays void and isn't requested again. The other store's old
  // invoice is marked as replaced and a new one is added beside it.
  expect(await invoiceStates()).toEqual([`${one}已作废`, `${two}已换开`, `${two}已提交`].toSorted())
  expect(await invoiceButtons()).toEqual({ first: false, other: false, invoiceValue: 0 })
})

test('a used service can be neither cancelled nor refunded', async () => {
  const shopper = await logInMember()
  const orderCode = await buyAndPay(shopper, [care, trousers])
  const order = orderByCode(orderCode)!
  // Gives whether the order can be cancelled, then the number of return types for the first item
  // of each store.
  const cancelAndReturnOptions = async () => {
    const { operations, orders: subOrders } = await loadOrderDetail(shopper, orderCode)
    return [operations.canCancel?.display, ...subOrders.map(({ items }) => items[0].supportedReturnTypes!.length)]
  }
  const { list } = await loadPickupCodes(shopper, orderCode)
  expect(await cancelAndReturnOptions()).toEqual([false, 1, 1])
  await pressOperatorButton('pickups', list[0].verificationCode, '核销')
  expect(await cancelAndReturnOptions()).toEqual([false, 0, 1])
  // An order that isn't paid yet has nothing to refund, so the return types disappear. Cancelling
  // is still refused because the service was used.
  Object.assign(order, { isPaidLater: true, paidAt: undefined })
  expect(await cancelAndReturnOptions()).toEqual([false, 0, 0])
  // Taking back the use is the only change here, which proves that it alone stood in the way of
  // cancelling.
  order.lines[0].handedOut = 0
  expect(await cancelAndReturnOptions()).toEqual([true, 0, 0])
})

test('a service can be used before the other goods of its order are shipped, and be refunded while it is unused', async () => {
  const shopper = await logInMember()
  const orderCode = await buyAndPay(shopper, [care, trousers])
  const { orderStatus, orders: subOrders } = await loadOrderDetail(shopper, orderCode)
  const [{ storeName, orderDeliveryMethod, orderCommunityGroupon }] = subOrders
  // The order waits at 1050 for the trousers, but the service shows the store itself as the place
  // to go to.
  expect([orderStatus, orderDeliveryMethod, orderCommunityGroupon?.detailAddress]).toEqual([
    1050,
    '到店服务',
    storeName,
  ])
  // The service's code is there at once, without any shipment.
  const { reasonType, list } = await loadPickupCodes(shopper, orderCode)
  expect([reasonType, list[0].productCname]).toEqual(['0', care.name])
  for (const { verificationCode } of list) await pressOperatorButton('pickups', verificationCode, '核销')
  // Using the service doesn't finish the order, as the trousers aren't shipped yet.
  expect((await loadOrderDetail(shopper, orderCode)).orderStatus).toBe(1050)
  await pressOperatorButton('orders', orderCode, '发货')
  await shopper.post(`${orders}/order/confirm/update`, { orderCode })
  // With the service already used, confirming the trousers is the last step, and the order ends at
  // 1999.
  expect((await loadOrderDetail(shopper, orderCode)).orderStatus).toBe(1999)

  const mpList = [care, trousers].map(({ skus: [sku] }) => ({ storeMpId: sku.id, num: 1 }))
  const { data } = await shopper.post(`${checkout}/initorder/post`, { businessType: 10, mpList, userAddressId: 1 })
  // The checkout offers a choice of delivery only for the trousers' store, as a service isn't
  // delivered.
  expect(data.children.map((store: any) => store.orderConfig.isShowDeliveryMode)).toEqual([0, 1])

  const unused = await buyAndPay(shopper, [care])
  const [{ soItemId }] = (await loadOrderDetail(shopper, unused)).orders[0].items
  const itemList = [{ soItemId, returnProductItemNum: 1, returnReason: 1 }]
  // An unused service is refunded with type 1, like goods that haven't been shipped.
  const [id] = (await shopper.post(`${returns}/order/return/add`, { orderCode: unused, type: 1, itemList })).data
  for (const step of ['同意', '退款']) await pressOperatorButton('returns', String(id), step)
  const { orderStatus: end, operations } = await loadOrderDetail(shopper, unused)
  // The service was the only item, so its refund closes the order and takes away the button for
  // its code.
  expect([end, operations.canViewCoupon?.display]).toEqual([9000, false])
})
