import { presellStatus } from '@/api/codes/order'
import { day, now, timeText } from '../tools/clock'
import { captainGroupsOf, grouponById } from '../promotion/groupons'
import { storeById } from '../store/stores'
import { canChangeServiceTime } from './appointments'
import { boughtCardKindOf } from './bought-cards'
import { invoicesOf, replaceableInvoicesOf, storeIdsWithoutInvoice } from './invoices'
import { paymentYuan } from './order-money'
import {
  homeDeliverySubOrdersOf,
  isNeverSent,
  isSubOrderReturnedOrRefunded,
  linesOfSubOrder,
  subOrdersToReceive,
} from './sub-orders'
import { linesToReview } from './order-reviews'
import {
  paymentDeadlineOf,
  trialDrawTimeOf,
  amountDueOf,
  finishOrder,
  awaitsTrialDraw,
  needsGroupMembers,
  isShippingBlocked,
  awaitsCaptainGroup,
  orderStatus,
  orderStatusText,
  payOrder,
  preSaleStatus,
  automaticReceiptTimeOf,
  type Order,
  type SubOrder,
} from './orders'
import { hasParcelArrived, parcelsOf, markAllParcelsAsArrived } from './parcels'
import { linesToCollect, pieceCountsOf } from './pickup-codes'
import { hasReturnableLines, subOrdersToShip } from './return-cases'
import { shipOrder } from './return-actions'
import { isLabSampleComplete, sentTestKitCountOf, labSamplesOf } from './lab-samples'

const { toPay, toShip, toReceive, done, cancelled } = orderStatus

const isDoneOrCancelled = ({ status }: Order) => status === done || status === cancelled
/**
 * Whether the member can delete the order. It then disappears from the list, but its reviews, invoices and returns
 * stay.
 */
export const canDeleteOrder = (order: Order) => isDoneOrCancelled(order) && !order.isAfterSale && !order.isHidden
/**
 * Whether the member can cancel the order: until the payment, or until the shipment if it is paid on delivery. Later,
 * the buyer has to ask for a refund. After the deposit of a pre-sale is paid, the order can be cancelled only if the
 * deposit is refundable.
 */
export function canCancelOrder(order: Order) {
  const { status, preSale, paidAt, isPaidLater, parts, lines } = order
  if (status === toPay) return !preSale?.depositPaidAt || !!preSale.returnsDeposit
  const isUntouched = parts.every(({ sentAt }) => !sentAt) && lines.every(({ handedOut }) => !handedOut)
  return !isDoneOrCancelled(order) && !!isPaidLater && !paidAt && isUntouched
}
/**
 * Whether the buyer can change the delivery address. This is possible until the first goods are sent. Pre-sales and
 * orders that are only collected are excluded.
 */
export function canChangeAddress(order: Order) {
  const brought = homeDeliverySubOrdersOf(order).filter((subOrder) => !isSubOrderReturnedOrRefunded(order, subOrder))
  const isOpen = order.status === toPay || order.status === toShip
  return isOpen && !order.preSale && brought.length > 0 && brought.every(({ sentAt }) => !sentAt)
}

/**
 * Whether the buyer can confirm the receipt. Collected goods need no confirmation, since they are handed out for a
 * code.
 */
export const canConfirmReceipt = (order: Order) => order.status === toReceive && subOrdersToReceive(order).length > 0
/** Whether the buyer can ask for more time to confirm the receipt. This is possible once. */
export const canDelayReceipt = (order: Order) => canConfirmReceipt(order) && !order.delayedDays

const hasLinesToReview = (order: Order) => linesToReview(order).length > 0
/** Whether the order was completed within the last day. The button for reviews then has a text of its own. */
const isJustDone = ({ doneAt = 0 }: Order) => now() < doneAt + day

/** Returns the buttons of an order, and whether each is shown. Buttons with a lower `sort` are further to the right. */
function orderButtonsOf(order: Order) {
  const { status } = order
  const isUnpaid = status === toPay
  const stage = preSaleStatus(order)
  const hasTestKits = sentTestKitCountOf(order) > 0
  const areAllSamplesSent = labSamplesOf(order).filter(isLabSampleComplete).length === sentTestKitCountOf(order)
  const display = {
    canPay: isUnpaid && !stage,
    canPayBooking: isUnpaid && stage === presellStatus.depositDue,
    canPayRemaining: isUnpaid && stage === presellStatus.balanceDue,
    canConfirmReceive: canConfirmReceipt(order),
    canViewCoupon: linesToCollect(order).length > 0,
    canGetCarmine: !!boughtCardKindOf(order),
    canInviteFriend: needsGroupMembers(order),
    canQueryShipping: !isDoneOrCancelled(order) && parcelsOf(order).length > 0,
    canUpdateServiceDate: canChangeServiceTime(order),
    canCollection: hasTestKits && !areAllSamplesSent,
    canDownloadReport: hasTestKits && areAllSamplesSent,
    canImmediatelyEvaluate: hasLinesToReview(order) && isJustDone(order),
    canReview: hasLinesToReview(order) && !isJustDone(order),
    canRecart: (status === toShip && !awaitsTrialDraw(order)) || isDoneOrCancelled(order),
    canAfterSale: status !== done && hasReturnableLines(order),
    canRequireInvoice: storeIdsWithoutInvoice(order).length > 0,
    canShowInvoice: invoicesOf(order).length > 0,
    canReorderInvoice: replaceableInvoicesOf(order).length > 0,
    canDelayReceive: canDelayReceipt(order),
    canUpdateAddress: canChangeAddress(order),
    canCancel: canCancelOrder(order),
    canDelete: canDeleteOrder(order),
  }
  return Object.fromEntries(Object.entries(display).map(([key, display], sort) => [key, { display, sort }]))
}

/**
 * Badges on the app's order buttons, such as on the page "我的", each with the condition under which it counts an order.
 */
const badges = {
  unPay: ({ status }: Order) => status === toPay,
  unDelivery: (order: Order) => order.status === toShip && !awaitsTrialDraw(order),
  unReceive: ({ status }: Order) => status === toReceive,
  isAfter: ({ isAfterSale }: Order) => !!isAfterSale,
}
type Badge = keyof typeof badges

const isPartlySent = ({ status, parts }: Order) => status === toShip && parts.some(({ sentAt }) => sentAt)

const receiptDeadlineText = (order: Order) =>
  canConfirmReceipt(order) &&
  !order.isAfterSale &&
  `${timeText(automaticReceiptTimeOf(order)).slice(0, 16)}将自动确认收货`

function pickupInstructions(order: Order) {
  const lines = linesToCollect(order)
  if (!lines.length) return ''
  if (lines.every((line) => isNeverSent(order, line))) return '请到店出示核销码，享受服务'
  const isReady = lines.every((line) => !pieceCountsOf(order, line).onTheWay)
  return isReady ? '商品已备好，请出示核销码提货' : '商品到达自提点后，请出示核销码提货'
}

/** Whether a group's order is cancelled if too few people buy. A neighbours' purchase without a target always succeeds. */
const dependsOnOtherBuyers = (order: Order) =>
  captainGroupsOf(order).every(({ grouponId }) => grouponById(grouponId)!.target)

function orderDescription(order: Order) {
  const { status, paidAt, cancelReason, preSale, refunded } = order
  const isPaid = (paidAt && paymentYuan(order)) || (preSale?.depositPaidAt && preSale.returnsDeposit)
  if (status === cancelled)
    return [cancelReason, isPaid && !refunded && '已付款项将在1至3个工作日内原路退回'].filter(Boolean).join('，')
  if (awaitsTrialDraw(order)) return `${timeText(trialDrawTimeOf(order)).slice(0, 16)} 开奖`
  return [
    order.isAfterSale && '售后处理中，进度可在“我的”-“退款/售后”中查看',
    status === toShip &&
      awaitsCaptainGroup(order) &&
      (dependsOnOtherBuyers(order) ? '活动结束成团后统一发货，未成团将自动退款' : '活动结束后统一发货'),
    receiptDeadlineText(order),
    pickupInstructions(order),
  ]
    .filter(Boolean)
    .join('；')
}

/** Returns a text about the progress of a sub-order, or "" if the whole order comes from one store. */
export function subOrderStatusText(order: Order, subOrder: SubOrder) {
  const { sentAt, receivedAt, pickupPoint } = subOrder
  const lines = linesOfSubOrder(order, subOrder)
  const isServed = lines.every((line) => isNeverSent(order, line))
  const hasPieces = (where: 'here' | 'handedOut') => lines.some((line) => pieceCountsOf(order, line)[where])
  if (order.parts.length < 2) return ''
  if (isSubOrderReturnedOrRefunded(order, subOrder)) return '已退款'
  if (pickupPoint && hasPieces('here')) return isServed ? '' : '待提货'
  if (pickupPoint && hasPieces('handedOut')) return isServed ? '已使用' : '已提货'
  if (receivedAt || order.doneAt) return '已收货'
  if (sentAt) return '已发货'
  return order.status === toShip ? '待发货' : ''
}

function orderTextOf(order: Order) {
  if (awaitsTrialDraw(order)) return '待开奖'
  if (order.status === toShip && isShippingBlocked(order) && dependsOnOtherBuyers(order)) return '待成团'
  return isPartlySent(order) ? '部分发货' : orderStatusText[order.status]
}

/**
 * Returns the state of an order. Lists, order page, buttons, tabs and badges all use this function, so that they agree.
 */
export const orderStateOf = (order: Order) => ({
  status: order.status,
  text: orderTextOf(order),
  description: orderDescription(order),
  /** Tab of the order list in which the order appears. 0 means only the tab with all orders. */
  tab: awaitsTrialDraw(order) ? 0 : order.status,
  badges: (Object.keys(badges) as Badge[]).filter((badge) => badges[badge](order)),
  operations: orderButtonsOf(order),
  /** Amount that can be paid now, in cents. */
  due: amountDueOf(order),
  /** Time at which the order is cancelled if `due` isn't paid. Missing if nothing can be paid now. */
  deadline: amountDueOf(order) ? paymentDeadlineOf(order) : undefined,
})

export const badgeCounts = (orders: Order[]) => {
  const found = orders.flatMap((order) => orderStateOf(order).badges)
  const countBadge = (badge: Badge) => found.filter((one) => one === badge).length
  return Object.fromEntries(Object.keys(badges).map((badge) => [badge, countBadge(badge as Badge)])) as Record<
    Badge,
    number
  >
}

/**
 * Returns the next steps of an order for the operator page (`/sandbox/`), such as payment and shipping. If several
 * stores have to send goods, each also has a step of its own.
 */
export function operatorStepsOf(order: Order): Record<string, () => unknown> {
  const { status } = order
  const toSend = status === toShip && !isShippingBlocked(order) ? subOrdersToShip(order) : []
  const steps: [title: string, isNext: boolean, change: () => unknown][] = [
    ['付款', status === toPay, () => payOrder(order)],
    ['发货', toSend.length > 0, () => shipOrder(order)],
    ...toSend.map((subOrder): (typeof steps)[number] => [
      `${storeById(subOrder.storeId)!.name}发货`,
      toSend.length > 1,
      () => shipOrder(order, [subOrder]),
    ]),
    [
      '签收',
      !isDoneOrCancelled(order) && parcelsOf(order).some((parcel) => !hasParcelArrived(parcel)),
      () => markAllParcelsAsArrived(order),
    ],
    ['完成', status === toReceive, () => finishOrder(order)],
  ]
  return Object.fromEntries(steps.flatMap(([title, isNext, change]) => (isNext ? [[title, change]] : [])))
}
