import { randomBytes } from 'node:crypto'
import { captainGroupStatuses } from '@/api/codes/neighbours'
import { collageStatuses, HermesType } from '@/api/codes/promotion'
import { orderSource, orderStatus, presellStatus } from '@/api/codes/order'
import type { GoodsChoice } from '../../chosen-goods'
import { day, minute, now, timeText } from '../tools/clock'
import { memberCoupons } from '../coupon/coupons'
import { memberDiscountCodes } from '../coupon/discount-codes'
import { returnToStock, type SoldPieces } from '../goods/sold-pieces'
import { optionTextOf, type Product, type Sku } from '../goods/goods'
import { priceOf } from '../goods/price'
import { addTransactionsIfCovered } from '../member/accounts'
import { memberById } from '../member/members'
import { makePickingCardUsableAgain } from '../member/picking-cards'
import { bargains, buyingGroups, campaignById, buyingGroupStatusOf } from '../promotion/campaigns'
import { captainGroupsOf, captainGroupStatusOf, doesGroupBlockShipping } from '../promotion/groupons'
import { lotteryDraws } from '../promotion/lottery'
import { promotionUses } from '../promotion/promotions'
import { seededRandom } from '../tools/seeded-random'
import { roundYuan, total } from '../tools/money'
import { table } from '../tools/table'
import { isCardLine, issueCards } from './bought-cards'
import { demoOrderOutlines } from './demo-orders'
import {
  ownMoneyTransactions,
  addDemoOrderTransactions,
  makeEarning,
  demoPaymentFields,
  paymentCents,
  refundToGiftCards,
  updateAccountsForOrder,
  type Earning,
} from './order-money'
import {
  needsHomeDelivery,
  isSubOrderReturnedOrRefunded,
  isScanAndGoOrder,
  isNeverSent,
  subOrderOfLine,
  subOrdersToReceive,
} from './sub-orders'

export { orderStatus }

export const orderStatusText: Record<number, string> = {
  [orderStatus.toPay]: '待付款',
  [orderStatus.toShip]: '待发货',
  [orderStatus.toReceive]: '待收货',
  [orderStatus.done]: '已完成',
  [orderStatus.cancelled]: '已取消',
}

export interface OrderLine {
  id: number
  skuId: number
  productId: number
  name: string
  picture: string
  options: string
  price: number
  num: number
  /**
   * Number of combos (several products at a joint price) that were bought. Only the first line of a combo has the
   * number, its other lines have 0. If missing: the line belongs to no combo.
   */
  sets?: number
  /**
   * Amount in cents that was paid for the line in money, points, balances and gift cards, including the packaging fee.
   * If missing: the full price.
   */
  paid?: number
  storeId?: number
  /** Date and time for which the buyer has booked a service. */
  serviceTime?: string
  /**
   * Extras of a dish or parts of a set that the buyer has chosen. In a combo, the first line has the choices for all
   * lines.
   */
  choice?: GoodsChoice
  /** Id of the live show in which the buyer saw the goods. */
  liveId?: number
  /** Code of the captain's group for which the line counts. If missing: the order's `hermesOrderCode` applies. */
  hermesOrderCode?: string
  /** `HermesType` of the promotion, if the line is an add-on or a gift. */
  addedAs?: number
  /** Refunded amount in cents, no matter how it was paid. */
  refunded?: number
  /** Amount in cents that was refunded in money. Unlike `refunded`, it includes the delivery fee. */
  refundedCash?: number
  /** Number of pieces that were returned, or refunded before they were sent. */
  returned?: number
  /** Number of pieces that the buyer has collected with a code. */
  handedOut?: number
}

/**
 * Returns the number of pieces that an order line adds to the order's total. Add-ons and gifts add none, and a combo
 * counts as one piece.
 */
export const itemCountOfLine = ({ num, sets = num, addedAs }: OrderLine) => (addedAs ? 0 : sets)

/** Part of an order that comes from a single store. Each sub-order is delivered and invoiced by itself. */
export interface SubOrder {
  storeId: number
  delivery: string
  /** Delivery method: one of `deliveryMethodIds`. If missing, the goods are sent by parcel service. */
  deliveryId?: number
  /** Store or station at which the buyer collects the goods. Missing if they are delivered. */
  pickupPoint?: { name: string; address: string; latitude: number; longitude: number }
  /** Expected day and hours of the delivery or pickup. */
  expected?: string
  pickupMobile?: string
  note?: string
  invoice?: Record<string, unknown>
  /** Delivery fee in cents after coupons, no matter how it is paid. */
  freight?: number
  /**
   * Amount in cents that is paid in money for this sub-order, and not with points, gift cards or the
   * like.
   */
  final?: number
  /** Time at which the goods have left the store, or were ready for pickup there. */
  sentAt?: number
  /** Time at which the delivered goods were received. */
  receivedAt?: number
  /** Time at which the buyer had collected everything. */
  collectedAt?: number
}

/** Amounts of an order in cents. `final` is paid in money. */
interface Bill {
  goods: number
  freight: number
  packaging: number
  deals: number
  coupons: number
  codes: number
  points: number
  commission: number
  wallet: number
  giftCards: number
  /** Value of the goods that were paid for with a picking card, which is a prepaid card for goods. */
  pickingCard?: number
  final: number
}

/** Terms of a pre-sale, with amounts in cents. The buyer pays a deposit first and the balance days later. */
export interface PreSale {
  price: number
  deposit: number
  /** Amount by which the deposit lowers the price. It is more than the deposit itself. */
  swell: number
  balance: number
  /** Time from which the balance can be paid. */
  from: number
  /** Time until which the balance can be paid. */
  until: number
  /** Number of days within which the goods are sent after the payment of the balance. */
  sentWithin: number
  returnsDeposit?: boolean
  depositPaidAt?: number
}

/** Everything that an order has used up, such as stock and coupons. It is given back if the order is cancelled. */
export interface UsedByOrder {
  stock: SoldPieces[]
  promotions: { promotionId: number; skuId: number; num: number }[]
  couponIds: number[]
  codeIds: number[]
  /** Points that the buyer has used, including the price of goods in the points mall. */
  points: number
  commission: number
  wallet: number
  giftCards: { id: number; amount: number }[]
  /** Code of the picking card. */
  pickingCard?: string
  /** Ids of the lottery draws that have won goods in this order. */
  prizeIds?: number[]
  bargainId?: number
}

/** Order of a member. The lines keep the names, pictures and prices from the time of purchase. */
export interface Order {
  code: string
  memberId: number
  status: number
  /** Kind of purchase: one of `orderSource`. */
  source: number
  storeId: number
  lines: OrderLine[]
  deliveryFee: number
  receiver: { name: string; mobile: string; address: string; latitude?: number; longitude?: number }
  createdAt: number
  paidAt?: number
  doneAt?: number
  /** Number of extra days that the member has requested for confirming the receipt. */
  delayedDays?: number
  cancelledAt?: number
  /** Whether an after-sale case (a request for a refund, a return or an exchange) is open. */
  isAfterSale?: boolean
  /** Periods in which an after-sale case was open. */
  afterSales?: { from: number; to?: number }[]
  /** Sub-orders, one for each store. */
  parts: SubOrder[]
  bill?: Bill
  taken?: UsedByOrder
  preSale?: PreSale
  /** Price of the goods in points. Some goods cost money in addition. */
  pointsPrice?: number
  /** Whether the order is paid on delivery. */
  isPaidLater?: boolean
  campaignId?: number
  /** Code of the buying group in a group purchase. */
  groupCode?: string
  /** Code of the captain's group in a neighbours' purchase. */
  hermesOrderCode?: string
  stationId?: number
  /** Time of the draw that has decided whether the member gets a trial. */
  drawnAt?: number
  /** Earnings of the members who have brought the buyer or hand out the goods. */
  earnings?: Earning[]
  /** Money that was refunded, in cents. */
  refunded?: number
  cancelReason?: string
  /** Whether the member has deleted the order from the list. The shop still needs it for its bookkeeping. */
  isHidden?: boolean
}

const payWithin = 30 * minute

export function preSaleStatus({ preSale, paidAt }: Order) {
  if (!preSale) return undefined
  if (paidAt) return presellStatus.paid
  if (!preSale.depositPaidAt) return presellStatus.depositDue
  return now() < preSale.from ? presellStatus.waiting : presellStatus.balanceDue
}

/** Returns the amount due now, in cents: the deposit, the balance or the whole price. 0 if nothing can be paid now. */
export function amountDueOf(order: Order) {
  if (order.status !== orderStatus.toPay) return 0
  const stage = preSaleStatus(order)
  if (stage === presellStatus.waiting) return 0
  if (stage) return stage === presellStatus.depositDue ? order.preSale!.deposit : order.preSale!.balance
  return paymentCents(order)
}

/** Returns the time at which an order is cancelled if the amount due isn't paid. */
export const paymentDeadlineOf = ({ createdAt, preSale }: Order) =>
  preSale?.depositPaidAt ? preSale.until : createdAt + payWithin

/**
 * Returns the time `days` days after the order was completed, or after the last shipment if it isn't complete yet. Time
 * with an open after-sale case isn't counted.
 */
export function timeAfterCompletion({ doneAt, parts, afterSales = [] }: Order, days: number) {
  const start = doneAt ?? (Math.max(...parts.map(({ sentAt = 0 }) => sentAt)) || Infinity)
  return start + days * day + total(afterSales.map(({ from, to = now() }) => Math.max(0, to - Math.max(from, start))))
}

/** Returns the time at which the receipt is confirmed automatically. */
export const automaticReceiptTimeOf = (order: Order) => timeAfterCompletion(order, 10 + (order.delayedDays ?? 0))

let lastCode = 0

/**
 * Returns a new order code, made of the date and time. Each code is higher than the last, even if the clock was set
 * back.
 */
export function newOrderCode(time = now()) {
  lastCode = Math.max(lastCode + 1, Number(timeText(time).slice(2).replace(/\D/g, '')) * 1000)
  return String(lastCode)
}

export function newOrderLine(id: number, product: Product, sku: Sku, num: number): OrderLine {
  const { pays } = priceOf(product, sku)
  return {
    id,
    skuId: sku.id,
    productId: product.id,
    name: product.name,
    picture: sku.picture,
    options: optionTextOf(sku),
    price: pays,
    num,
  }
}

const demoReceiver = {
  name: '小满',
  mobile: '13800000000',
  address: '上海市浦东新区世纪大道100号',
  latitude: 31.2356,
  longitude: 121.5065,
}

function demoReceiverOf(memberId: number) {
  const { nickname, mobile } = memberById(memberId)!
  return { name: nickname, mobile, address: '上海市徐汇区衡山路56号' }
}

/** Creates the demo orders. The demo member's orders come first. */
const demoOrders = () =>
  demoOrderOutlines()
    .map(({ state, age, goods, price, factor = 1, own, earners, parts, sentAt, ...given }, index): Order => {
      const createdAt = now() - age
      const [[{ storeId }]] = goods
      const order: Order = {
        code: newOrderCode(createdAt),
        memberId: 10001,
        status: orderStatus[state],
        source: orderSource.mall,
        storeId,
        // Current promotions don't change the prices of demo orders. Otherwise, the orders would no longer match the
        // past transactions on the members' accounts.
        lines: goods.map(([product, num], lineIndex) => {
          const [sku] = product.skus
          return {
            ...newOrderLine(index * 10 + lineIndex + 1, product, sku, num),
            price: price ?? roundYuan(sku.price * factor),
          }
        }),
        parts: (parts ?? [{ storeId, delivery: '普通快递' }]).map((subOrder) => ({ ...subOrder, sentAt })),
        deliveryFee: 0,
        receiver: given.memberId ? demoReceiverOf(given.memberId) : demoReceiver,
        createdAt,
        cancelledAt: state === 'cancelled' ? createdAt + payWithin : undefined,
        ...given,
      }
      order.earnings = earners?.map((earner) => makeEarning(...earner, order.lines))
      if (own) Object.assign(order, demoPaymentFields(order, own))
      addDemoOrderTransactions(order)
      return order
    })
    .toSorted((a, b) => a.memberId - b.memberId)

export const orders = table<Order>('orders', demoOrders)

export function makeCouponsUsableAgain({ couponIds, codeIds }: UsedByOrder) {
  for (const coupon of memberCoupons) if (couponIds.includes(coupon.id)) coupon.usedAt = undefined
  for (const code of memberDiscountCodes) if (codeIds.includes(code.id)) code.usedAt = undefined
}

function restoreUsedResources(order: Order, time: number) {
  const { memberId, taken } = order
  const member = memberById(memberId)
  if (!taken || !member) return
  taken.stock.forEach(returnToStock)
  for (const use of taken.promotions) {
    const isSamePurchase = (row: (typeof promotionUses)[number]) =>
      row.memberId === memberId && row.promotionId === use.promotionId && row.skuId === use.skuId && row.num === use.num
    const index = promotionUses.findIndex(isSamePurchase)
    if (index >= 0) promotionUses.splice(index, 1)
  }
  makeCouponsUsableAgain(taken)
  for (const draw of lotteryDraws) if (taken.prizeIds?.includes(draw.id)) draw.claimedAt = undefined
  const bargain = bargains.find(({ id }) => id === taken.bargainId)
  if (bargain) bargain.orderCode = undefined
  makePickingCardUsableAgain(taken.pickingCard, memberId)
  const wallet = taken.wallet + refundToGiftCards(order.code, taken.giftCards, time)
  addTransactionsIfCovered(...ownMoneyTransactions(order, 'restore', { ...taken, wallet }, { time }))
}

export function cancelOrder(order: Order, reason = '', cancelledAt = now()) {
  restoreUsedResources(order, cancelledAt)
  Object.assign(order, { status: orderStatus.cancelled, cancelledAt, cancelReason: reason, taken: undefined })
  updateAccountsForOrder(order, { time: cancelledAt })
}

/**
 * Adds the buyer to the chosen group after the payment. If no group was chosen, or if it is complete or has expired, a
 * new one is opened.
 */
function joinOrOpenBuyingGroup(order: Order) {
  const campaign = campaignById(order.campaignId)
  if (campaign?.type !== HermesType.groupBuy) return
  const wanted = buyingGroupOf(order)
  if (wanted && buyingGroupStatusOf(wanted) === collageStatuses.forming && !wanted.memberIds.includes(order.memberId)) {
    wanted.memberIds.push(order.memberId)
    return
  }
  const code = `T${randomBytes(5).toString('hex')}`
  buyingGroups.push({ code, campaignId: campaign.id, memberIds: [order.memberId], expiresAt: now() + day })
  order.groupCode = code
}

/** Completes the order. If it is paid on delivery, it also counts as paid from this time on. */
export function finishOrder(order: Order, doneAt = now()) {
  Object.assign(order, { status: orderStatus.done, doneAt, paidAt: order.paidAt ?? doneAt })
  updateAccountsForOrder(order, { time: doneAt })
}

/** Confirms the receipt of all delivered goods. Goods that have to be collected aren't affected. */
export function confirmReceipt(order: Order, receivedAt = now()) {
  for (const subOrder of subOrdersToReceive(order)) subOrder.receivedAt = receivedAt
  finishOrderIfAllReceived(order, receivedAt)
}

/**
 * Cancels an order whose goods were all refunded. The shop keeps money that the buyer hasn't asked for, and goods that
 * the buyer has kept don't return to the stock.
 */
function cancelRefundedOrder(order: Order, time: number) {
  if (order.taken) Object.assign(order.taken, { points: 0, commission: 0, wallet: 0, giftCards: [] })
  if (order.taken && order.parts.some(({ sentAt }) => sentAt)) order.taken.stock = []
  cancelOrder(order, '商品已全部退款', time)
}

/**
 * Completes the order if all goods were received, collected or refunded. If all of them were refunded, the order is
 * cancelled instead.
 * In the status `toReceive` nothing is left to send, so goods that were never sent must have been refunded.
 */
export function finishOrderIfAllReceived(order: Order, doneAt = now()) {
  const isReceivedOrRefunded = (line: OrderLine) => {
    const subOrder = subOrderOfLine(order, line)
    const { sentAt, receivedAt, collectedAt } = subOrder
    return (
      isSubOrderReturnedOrRefunded(order, subOrder) ||
      (needsHomeDelivery(order, line) ? !sentAt || receivedAt : collectedAt)
    )
  }
  if (order.status !== orderStatus.toReceive || !order.lines.every(isReceivedOrRefunded)) return
  if (order.parts.every((subOrder) => isSubOrderReturnedOrRefunded(order, subOrder))) cancelRefundedOrder(order, doneAt)
  else finishOrder(order, doneAt)
}

/**
 * Returns the status of an order after the payment. For payment on delivery, the order has this status from the start.
 */
export function statusAfterPayment(order: Order) {
  if (isScanAndGoOrder(order) || order.lines.every(isCardLine)) return orderStatus.done
  return order.lines.every((line) => isNeverSent(order, line)) ? orderStatus.toReceive : orderStatus.toShip
}

/** Pays the amount that is due, which is the deposit, the balance or the whole price. */
export function payOrder(order: Order) {
  if (preSaleStatus(order) === presellStatus.depositDue) {
    order.preSale!.depositPaidAt = now()
    return
  }
  Object.assign(order, { status: statusAfterPayment(order), paidAt: now() })
  joinOrOpenBuyingGroup(order)
  issueCards(order)
  if (order.status === orderStatus.done) finishOrder(order)
  else updateAccountsForOrder(order)
}

/**
 * Returns the time of the draw that decides who can try a product, one day after the application was paid. A free
 * application counts as paid at once.
 */
export const trialDrawTimeOf = ({ paidAt = 0 }: Order) => paidAt + day
export const isTrialOrder = ({ campaignId }: Order) => campaignById(campaignId)?.type === HermesType.trial

export function applyTrialDraw(order: Order, isWon: boolean, drawnAt = now()) {
  order.drawnAt = drawnAt
  if (!isWon) cancelOrder(order, '很遗憾，未中选', drawnAt)
}

const buyingGroupOf = ({ groupCode }: Order) => buyingGroups.find(({ code }) => code === groupCode)

/** Whether the order is paid, but belongs to a group of buyers that still needs members. */
export function needsGroupMembers(order: Order) {
  const group = buyingGroupOf(order)
  return !!order.paidAt && !!group && buyingGroupStatusOf(group) === collageStatuses.forming
}

/** Whether the order is an application for a trial that hasn't been drawn yet. */
export const awaitsTrialDraw = (order: Order) => isTrialOrder(order) && !!order.paidAt && !order.drawnAt

/** Whether the order can't be sent yet, since friends or neighbours are missing or a draw hasn't taken place. */
export function isShippingBlocked(order: Order) {
  const group = buyingGroupOf(order)
  return (
    awaitsTrialDraw(order) ||
    (!!group && buyingGroupStatusOf(group) !== collageStatuses.succeeded) ||
    awaitsCaptainGroup(order)
  )
}

/**
 * Whether the order waits for the success of its captain's group, since the goods of its neighbours' purchase are sent
 * together. If its lines belong to several groups, one success is enough.
 */
export function awaitsCaptainGroup(order: Order) {
  const groups = captainGroupsOf(order)
  return groups.length > 0 && groups.every((group) => doesGroupBlockShipping(group, orders))
}

/**
 * Applies the end of a promotion to a paid order. The order is cancelled if its group has failed. For a trial, the draw
 * takes place.
 */
function applyPromotionEnd(order: Order) {
  const group = buyingGroupOf(order)
  const neighbours = captainGroupsOf(order)
  if (group && buyingGroupStatusOf(group) === collageStatuses.failed) cancelOrder(order, '拼团失败', group.expiresAt)
  else if (
    neighbours.length &&
    neighbours.every((group) => captainGroupStatusOf(group, orders) === captainGroupStatuses.failed)
  )
    cancelOrder(order, '活动结束未成团', neighbours[0].endTime)
  else if (isTrialOrder(order) && !order.drawnAt && now() > trialDrawTimeOf(order))
    applyTrialDraw(order, seededRandom('trial', order.code) < 0.6, trialDrawTimeOf(order))
}

/**
 * Does what is overdue, such as cancelling an unpaid order or confirming the receipt. Called whenever somebody reads
 * the order, since the sandbox has no timers.
 */
export function bringOrderUpToDate(order: Order) {
  const deadline = paymentDeadlineOf(order)
  if (order.status === orderStatus.toPay && now() > deadline) cancelOrder(order, '超时未支付', deadline)
  if (order.status === orderStatus.toShip) applyPromotionEnd(order)
  const isReceived = !order.isAfterSale && now() > automaticReceiptTimeOf(order)
  if (order.status === orderStatus.toReceive && isReceived) confirmReceipt(order, automaticReceiptTimeOf(order))
  return order
}

/**
 * Brings all orders up to date, so that goods and coupons in unpaid orders are available again, even if their buyers
 * never look at them.
 */
export const bringAllOrdersUpToDate = () => orders.forEach(bringOrderUpToDate)

/** Whether the order is unfinished or has an open after-sale case. */
export const isOrderActive = ({ status, isAfterSale }: Order) =>
  isAfterSale || [orderStatus.toPay, orderStatus.toShip, orderStatus.toReceive].some((active) => active === status)

export const ordersOf = (memberId: number) =>
  orders.filter((order) => order.memberId === memberId).map(bringOrderUpToDate)
export const orderByCode = (code: unknown) => {
  const order = orders.find((order) => order.code === String(code))
  return order && bringOrderUpToDate(order)
}
