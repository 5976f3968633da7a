import type { BoughtGoods, OrderCounts, OrderItem, OrderRecord } from '@/api/my-order'
import { listOf, needsLogin, paged, refuse, services } from '../service'
import {
  addressesOf,
  canDeliver,
  goodsAmount,
  goodsOf,
  orderOf,
  ordersOf,
  orderStatus,
  orderStatusText,
  paymentAmount,
  payWithin,
  receiverOf,
  storeOf,
  timeText,
  type Order,
} from '../world'
import { goodsRow } from './product/info'

const itemsOf = ({ code, lines, storeId }: Order): OrderItem[] =>
  lines.map((line) => ({
    id: line.id,
    soItemId: line.id,
    orderCode: code,
    storeId,
    storeMpId: line.skuId,
    seriesParentId: line.productId,
    productCname: line.name,
    productPicPath: line.picture,
    standard: line.options,
    productPriceSale: line.price,
    productItemNum: line.num,
    productItemAmount: line.price * line.num,
  }))

function orderDetail(order: Order): OrderRecord {
  const { code, status, source, storeId, receiver, deliveryFee } = order
  const storeName = storeOf(storeId)!.name
  const isUnpaid = status === orderStatus.toPay
  const time = (at?: number) => (at ? timeText(at) : undefined)
  const deadline = isUnpaid
    ? { countDownType: 0, countDownEndTimeStr: timeText(order.createdAt + payWithin) }
    : undefined
  return {
    orderCode: code,
    parentOrderCode: '0',
    orderStatus: status,
    orderStatusStr: orderStatusText[status],
    orderSource: source,
    storeId,
    storeName,
    paymentAmount: paymentAmount(order),
    remainPaymentAmount: isUnpaid ? paymentAmount(order) : 0,
    operations: {},
    itemsTotalCount: order.lines.reduce((sum, { num }) => sum + num, 0),
    orders: [{ storeId, storeName, items: itemsOf(order) }],
    goodReceiverName: receiver.name,
    goodReceiverMobile: receiver.mobile,
    fullGoodReceiverAddress: receiver.address,
    headerVO: { orderStatus: status, orderStatusStr: orderStatusText[status], orderSource: source, ...deadline },
    productAmount: goodsAmount(order),
    orderBeforeDeliveryFee: deliveryFee,
    orderDeliveryFee: deliveryFee,
    orderPaymentStatus: order.paidAt ? 1 : 0,
    orderCreateTimeStr: timeText(order.createdAt),
    orderPaymentTimeStr: time(order.paidAt),
    orderCancelDateStr: time(order.cancelledAt),
    ...deadline,
  }
}

/** What the member has paid for, the latest first. */
function boughtGoods(memberId: number): BoughtGoods[] {
  const found = new Map<number, BoughtGoods>()
  const paid = ordersOf(memberId).filter(({ paidAt }) => paidAt)
  for (const { code, lines } of paid.toSorted((a, b) => b.createdAt - a.createdAt))
    for (const { productId } of lines) {
      const product = goodsOf(productId)?.product
      if (product && !found.has(productId)) found.set(productId, { ...goodsRow(product), orderCode: code })
    }
  return [...found.values()]
}

export default services({
  'GET /oms-api/frontapi/myorder/detail/get': needsLogin(({ query, member }) => {
    const order = orderOf(query.orderCode)
    // Whether the code is somebody else's is nobody's business.
    if (order?.memberId !== member.id) throw refuse('订单不存在')
    return orderDetail(order)
  }),

  'POST /oms-api/frontapi/myorder/address/update': needsLogin(({ body, member }) => {
    const order = orderOf(body.orderCode)
    if (order?.memberId !== member.id) throw refuse('订单不存在')
    const address = addressesOf(member.id).find(({ id }) => String(id) === String(body.addressId))
    if (!address) throw refuse('请选择地址')
    if (order.status !== orderStatus.toPay && order.status !== orderStatus.toShip)
      throw refuse('订单已发货，不能再修改地址')
    if (!order.lines.every(({ skuId }) => canDeliver(goodsOf(skuId)!.product, address.regionCode)))
      throw refuse('订单中有商品不支持配送到该地址')
    order.receiver = receiverOf(address)
  }),

  'GET /oms-api/frontapi/myorder/product/bought/list': needsLogin(({ query, member }) =>
    paged(boughtGoods(member.id), query),
  ),

  'GET /oms-api/frontapi/myorder/count/get': needsLogin(({ query, member }): OrderCounts => {
    const wanted = listOf(query.orderSourceList).map(Number)
    const excluded = listOf(query.excludeOrderSourceList).map(Number)
    const own = ordersOf(member.id).filter(
      ({ source }) => !excluded.includes(source) && (!wanted.length || wanted.includes(source)),
    )
    const count = (status: number) => own.filter((order) => order.status === status).length
    return {
      unPay: count(orderStatus.toPay),
      unDelivery: count(orderStatus.toShip),
      unReceive: count(orderStatus.toReceive),
      unEvaluate: own.filter(({ status, isReviewed }) => status === orderStatus.done && !isReviewed).length,
      isAfter: own.filter(({ isAfterSale }) => isAfterSale).length,
    }
  }),
})
