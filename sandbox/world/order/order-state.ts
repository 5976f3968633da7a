import { presellStatus } from '@/api/codes/order'
import { day, now, timeText } from '../tools/clock'
import { storeOf } from '../store/stores'
import { canChangeTime } from './appointments'
import { cardKindOf } from './bought-cards'
import { invoicesOf, invoicesToReplace, storesToInvoice } from './invoices'
import { paymentAmount } from './order-money'
import { broughtParts, isNeverSent, isPaidBack, linesOfPart, partsToReceive } from './order-parts'
import { linesToReview } from './order-reviews'
import {
  deadlineOf,
  drawnFrom,
  dueOf,
  finishOrder,
  isBeforeDraw,
  isGathering,
  isWaiting,
  awaitsNeighbours,
  orderStatus,
  orderStatusText,
  payOrder,
  preSaleStatus,
  receivedUntil,
  type Order,
  type OrderPart,
} from './orders'
import { hasArrived, parcelsOf, signParcels } from './parcels'
import { linesToCollect, piecesOf } from './pickup-codes'
import { canReturn, partsToShip } from './return-cases'
import { shipOrder } from './returns'
import { isComplete, sampleCount, samplesOf } from './samples'

const { toPay, toShip, toReceive, done, cancelled } = orderStatus

const isOver = ({ status }: Order) => status === done || status === cancelled
/** Only from the list: whatever else belongs to it stays. */
export const canDelete = (order: Order) => isOver(order) && !order.isAfterSale && !order.isHidden
/**
 * Until it is paid or sent; from then on the money goes back through an after-sale. Most deposits aren't paid back.
 */
export function canCancel(order: Order) {
  const { status, preSale, paidAt, isPaidLater, parts, lines } = order
  if (status === toPay) return !preSale?.depositPaidAt || !!preSale.returnsDeposit
  const isUntouched = parts.every(({ sentAt }) => !sentAt) && lines.every(({ handedOut }) => !handedOut)
  return !isOver(order) && !!isPaidLater && !paidAt && isUntouched
}
/** Nothing is brought to an address where all is picked up. */
export function canChangeAddress(order: Order) {
  const brought = broughtParts(order).filter((part) => !isPaidBack(order, part))
  const isOpen = order.status === toPay || order.status === toShip
  return isOpen && !order.preSale && brought.length > 0 && brought.every(({ sentAt }) => !sentAt)
}

/** Who collects goods is given them for a code. */
export const canReceive = (order: Order) => order.status === toReceive && partsToReceive(order).length > 0
/** Once. */
export const canDelayReceipt = (order: Order) => canReceive(order) && !order.delayedDays

const isToReview = (order: Order) => linesToReview(order).length > 0
/** On the day of the receipt the button is a warmer one. */
const isJustDone = ({ doneAt = 0 }: Order) => now() < doneAt + day

/** What the member can do with it now; the lower comes further to the right. */
function operationsOf(order: Order) {
  const { status } = order
  const isUnpaid = status === toPay
  const stage = preSaleStatus(order)
  const hasSamples = sampleCount(order) > 0
  const areSent = samplesOf(order).filter(isComplete).length === sampleCount(order)
  const display = {
    canPay: isUnpaid && !stage,
    canPayBooking: isUnpaid && stage === presellStatus.depositDue,
    canPayRemaining: isUnpaid && stage === presellStatus.balanceDue,
    canConfirmReceive: canReceive(order),
    canViewCoupon: linesToCollect(order).length > 0,
    canGetCarmine: !!cardKindOf(order),
    canInviteFriend: isGathering(order),
    canQueryShipping: !isOver(order) && parcelsOf(order).length > 0,
    canUpdateServiceDate: canChangeTime(order),
    canCollection: hasSamples && !areSent,
    canDownloadReport: hasSamples && areSent,
    canImmediatelyEvaluate: isToReview(order) && isJustDone(order),
    canReview: isToReview(order) && !isJustDone(order),
    canRecart: (status === toShip && !isBeforeDraw(order)) || isOver(order),
    canAfterSale: status !== done && canReturn(order),
    canRequireInvoice: storesToInvoice(order).length > 0,
    canShowInvoice: invoicesOf(order).length > 0,
    canReorderInvoice: invoicesToReplace(order).length > 0,
    canDelayReceive: canDelayReceipt(order),
    canUpdateAddress: canChangeAddress(order),
    canCancel: canCancel(order),
    canDelete: canDelete(order),
  }
  return Object.fromEntries(Object.entries(display).map(([key, display], sort) => [key, { display, sort }]))
}

/** The numbers on the order buttons of the member's page. */
const badges = {
  unPay: ({ status }: Order) => status === toPay,
  unDelivery: (order: Order) => order.status === toShip && !isBeforeDraw(order),
  unReceive: ({ status }: Order) => status === toReceive,
  isAfter: ({ isAfterSale }: Order) => !!isAfterSale,
}
type Badge = keyof typeof badges

const isPartlySent = ({ status, parts }: Order) => status === toShip && parts.some(({ sentAt }) => sentAt)

const receiptText = (order: Order) =>
  canReceive(order) && !order.isAfterSale && `${timeText(receivedUntil(order)).slice(0, 16)}将自动确认收货`

function pickupText(order: Order) {
  const lines = linesToCollect(order)
  if (!lines.length) return ''
  if (lines.every((line) => isNeverSent(order, line))) return '请到店出示核销码，享受服务'
  const isReady = lines.every((line) => !piecesOf(order, line).onTheWay)
  return isReady ? '商品已备好，请出示核销码提货' : '商品到达自提点后，请出示核销码提货'
}

function description(order: Order) {
  const { status, paidAt, cancelReason, preSale, refunded } = order
  const isPaid = (paidAt && paymentAmount(order)) || (preSale?.depositPaidAt && preSale.returnsDeposit)
  if (status === cancelled)
    return [cancelReason, isPaid && !refunded && '已付款项将在1至3个工作日内原路退回'].filter(Boolean).join('，')
  if (isBeforeDraw(order)) return `${timeText(drawnFrom(order)).slice(0, 16)} 开奖`
  return [
    order.isAfterSale && '售后处理中，进度可在“我的”-“退款/售后”中查看',
    status === toShip && awaitsNeighbours(order) && '活动结束成团后统一发货，未成团将自动退款',
    isPartlySent(order) && '部分商品已发货',
    receiptText(order),
    pickupText(order),
  ]
    .filter(Boolean)
    .join('；')
}

/** How far one of several stores has come. */
export function partText(order: Order, part: OrderPart) {
  const { sentAt, receivedAt, pickupPoint } = part
  const lines = linesOfPart(order, part)
  const isServed = lines.every((line) => isNeverSent(order, line))
  const has = (where: 'here' | 'handedOut') => lines.some((line) => piecesOf(order, line)[where])
  if (order.parts.length < 2) return ''
  if (isPaidBack(order, part)) return '已退款'
  if (pickupPoint && has('here')) return isServed ? '' : '待提货'
  if (pickupPoint && has('handedOut')) return isServed ? '已使用' : '已提货'
  if (receivedAt || order.doneAt) return '已收货'
  if (sentAt) return '已发货'
  return order.status === toShip ? '待发货' : ''
}

/** Where an order stands: whatever list, detail, buttons, tabs and badges say of it, they say from here. */
export const stateOf = (order: Order) => ({
  status: order.status,
  text: isBeforeDraw(order) ? '待开奖' : orderStatusText[order.status],
  description: description(order),
  /** The tab of the order list, beside "all". */
  tab: isBeforeDraw(order) ? 0 : order.status,
  badges: (Object.keys(badges) as Badge[]).filter((badge) => badges[badge](order)),
  operations: operationsOf(order),
  /** In cents, and until when; else it is cancelled. */
  due: dueOf(order),
  deadline: dueOf(order) ? deadlineOf(order) : undefined,
})

export const badgeCounts = (orders: Order[]) => {
  const found = orders.flatMap((order) => stateOf(order).badges)
  const count = (badge: Badge) => found.filter((one) => one === badge).length
  return Object.fromEntries(Object.keys(badges).map((badge) => [badge, count(badge as Badge)])) as Record<Badge, number>
}

/** What the retailer and time do to an order, for the operator page. Several stores can send one after the other. */
export function stepsOf(order: Order): Record<string, () => unknown> {
  const { status } = order
  const toSend = status === toShip && !isWaiting(order) ? partsToShip(order) : []
  const steps: [title: string, isNext: boolean, change: () => unknown][] = [
    ['付款', status === toPay, () => payOrder(order)],
    ['发货', toSend.length > 0, () => shipOrder(order)],
    ...toSend.map((part): (typeof steps)[number] => [
      `${storeOf(part.storeId)!.name}发货`,
      toSend.length > 1,
      () => shipOrder(order, [part]),
    ]),
    ['签收', !isOver(order) && parcelsOf(order).some((parcel) => !hasArrived(parcel)), () => signParcels(order)],
    ['完成', status === toReceive, () => finishOrder(order)],
  ]
  return Object.fromEntries(steps.flatMap(([title, isNext, change]) => (isNext ? [[title, change]] : [])))
}
