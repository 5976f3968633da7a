import type { Message } from '../message/messages'
import { day, now } from '../tools/clock'
import { total, toYuan } from '../tools/money'
import { deliveryMethodIds, subOrderOfLine, findSubOrder } from './sub-orders'
import { ordersOf, orderStatus, type Order, type OrderLine } from './orders'
import { hasParcelArrived, parcelsOf } from './parcels'
import { returnCasesOf } from './return-cases'

type OrderMessage = Omit<Message, 'memberId'>

const shownFor = 90 * day

/**
 * Returns the names of the goods. Each name appears once, even if the same product is on two lines with different
 * prices.
 */
const productNamesOf = ({ lines }: Order, isIncluded: (line: OrderLine) => boolean = () => true) =>
  [...new Set(lines.filter(isIncluded).map(({ name }) => name))].join('、')

const pickupMessage = (goods: string, where: string, sentAt: number): OrderMessage => ({
  title: '提货通知',
  content: `您购买的${goods}已${where}，请凭订单中的核销码提货。`,
  sentAt,
})

function deliveryMessagesOf(order: Order): OrderMessage[] {
  const sent = parcelsOf(order).flatMap((parcel) => {
    const goods = productNamesOf(order, ({ id }) => parcel.lineIds.includes(id))
    const { carrier, waybill, sentAt, receivedAt, arrivesAt } = parcel
    const news = [{ title: '订单已发货', content: `您购买的${goods}已发出，${carrier} ${waybill}。`, sentAt }]
    if (!hasParcelArrived(parcel)) return news
    const { pickupPoint } = findSubOrder(order, parcel.storeId)
    const arrival = receivedAt ?? arrivesAt
    if (pickupPoint) return [...news, pickupMessage(goods, `到达${pickupPoint.name}`, arrival)]
    const content = `您购买的${goods}已签收，欢迎分享使用感受。`
    return [...news, { title: '订单已签收', content, sentAt: arrival }]
  })
  const inStores = order.parts.flatMap(({ storeId, deliveryId, pickupPoint, sentAt }) =>
    sentAt && deliveryId === deliveryMethodIds.inStore
      ? pickupMessage(
          productNamesOf(order, (line) => subOrderOfLine(order, line).storeId === storeId),
          `在${pickupPoint!.name}备好`,
          sentAt,
        )
      : [],
  )
  return [...sent, ...inStores]
}

/**
 * Titles of the steps in an after-sale case about which the buyer gets a message. The refund has a message of its own.
 */
const returnStepsWithMessage = ['请寄回商品', '审核未通过', '验货未通过', '已关闭']
const returnMessagesOf = (order: Order): OrderMessage[] =>
  returnCasesOf(order).flatMap(({ refund, compensation = 0, lines, steps }) => {
    const goods = productNamesOf(order, ({ id }) => lines.some(({ lineId }) => lineId === id))
    return steps.flatMap(({ title, text, time: sentAt }): OrderMessage[] => {
      if (returnStepsWithMessage.includes(title)) return [{ title, content: `${goods}：${text}。`, sentAt }]
      if (title !== '退款成功' || !refund) return []
      const sum = toYuan(total([refund.goods, refund.freight, compensation])).toFixed(2)
      return [{ title, content: `${goods}的退款¥${sum}已原路退回，请注意查收。`, sentAt }]
    })
  })

/**
 * Returns the message about a cancelled order. There is none if an after-sale case was refunded, since the message
 * about this refund is enough.
 */
function cancellationMessagesOf(order: Order): OrderMessage[] {
  const { status, cancelReason = '', cancelledAt: sentAt } = order
  if (status !== orderStatus.cancelled || !sentAt || returnCasesOf(order).some(({ refund }) => refund)) return []
  const goods = `您购买的${productNamesOf(order)}`
  // The order was cancelled because too few friends or neighbours took part.
  if (/拼团|成团/.test(cancelReason)) {
    const content = `${goods}未能成团，订单已取消，已付款项和使用的积分、优惠券都会退回。`
    return [{ title: '拼团失败', content, sentAt }]
  }
  return [{ title: '订单已取消', content: `${goods}已取消${cancelReason && `：${cancelReason}`}。`, sentAt }]
}

/**
 * Returns the messages of the last 90 days about the member's orders. They aren't stored, but derived from the orders.
 */
export const orderMessagesOf = (memberId: number): OrderMessage[] =>
  ordersOf(memberId)
    .flatMap((order) => [...deliveryMessagesOf(order), ...returnMessagesOf(order), ...cancellationMessagesOf(order)])
    .filter(({ sentAt }) => sentAt > now() - shownFor)
