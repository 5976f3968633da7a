import { total } from '../../checkout/cents'
import type { Message } from '../message/messages'
import { day, now } from '../tools/clock'
import { ordersOf, orderStatus, type Order } from './orders'
import { hasArrived, parcelsOf } from './parcels'
import { isCollected } from './pickup-codes'
import { casesOf, returnStatus } from './return-cases'

type News = Omit<Message, 'memberId'>

const keptFor = 90 * day

/** The same goods can stand on two lines, at two prices. */
const namesOf = ({ lines }: Order, isMeant: (id: number) => boolean = () => true) =>
  [...new Set(lines.filter(({ id }) => isMeant(id)).map(({ name }) => name))].join('、')

/** What waits at a station is told when it can be fetched. */
function wayOf(order: Order): News[] {
  return parcelsOf(order).flatMap((parcel) => {
    const goods = namesOf(order, (id) => parcel.lineIds.includes(id))
    const { carrier, waybill, sentAt, receivedAt, arrivesAt } = parcel
    const sent = { title: '订单已发货', content: `您购买的${goods}已发出，${carrier} ${waybill}。`, sentAt }
    if (isCollected(order) || !hasArrived(parcel)) return [sent]
    const content = `您购买的${goods}已签收，欢迎分享使用感受。`
    return [sent, { title: '订单已签收', content, sentAt: receivedAt ?? arrivesAt }]
  })
}

const refundsOf = (order: Order): News[] =>
  casesOf(order).flatMap(({ status, refund, compensation = 0, lines, steps }) => {
    if (status !== returnStatus.refunded || !refund) return []
    const goods = namesOf(order, (id) => lines.some(({ lineId }) => lineId === id))
    const sum = (total([refund.goods, refund.freight, compensation]) / 100).toFixed(2)
    return [{ title: '退款成功', content: `${goods}的退款¥${sum}已原路退回，请注意查收。`, sentAt: steps.at(-1)!.time }]
  })

/** What all has been paid back for is told with the refund. */
function endOf(order: Order): News[] {
  const { status, cancelReason = '', cancelledAt: sentAt } = order
  if (status !== orderStatus.cancelled || !sentAt || refundsOf(order).length) return []
  const goods = `您购买的${namesOf(order)}`
  // Friends or neighbours were missing.
  if (/拼团|成团/.test(cancelReason)) {
    const content = `${goods}未能成团，订单已取消，已付款项和使用的积分、优惠券都会退回。`
    return [{ title: '拼团失败', content, sentAt }]
  }
  return [{ title: '订单已取消', content: `${goods}已取消${cancelReason && `：${cancelReason}`}。`, sentAt }]
}

/** What has become of the member's orders lately, from the orders themselves. */
export const orderNewsOf = (memberId: number): News[] =>
  ordersOf(memberId)
    .flatMap((order) => [...wayOf(order), ...refundsOf(order), ...endOf(order)])
    .filter(({ sentAt }) => sentAt > now() - keptFor)
