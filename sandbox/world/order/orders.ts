import { randomBytes } from 'node:crypto'
import { collageStatuses, HermesType } from '@/api/codes/promotion'
import { orderSource, orderStatus, presellStatus } from '@/api/codes/order'
import type { Choice } from '../../choice'
import { day, minute, now, timeText } from '../tools/clock'
import { memberCoupons } from '../coupon/coupons'
import { memberCodes } from '../coupon/discount-codes'
import { returnToStock, type Departure } from '../goods/departures'
import { optionText, type Product, type Sku } from '../goods/goods'
import { priceOf } from '../goods/price'
import { book } from '../member/accounts'
import { memberById } from '../member/members'
import { freePickingCard } from '../member/picking-cards'
import { bargains, buyingGroups, campaignOf, groupStatus } from '../promotion/campaigns'
import { captainGroupsOf, captainGroupStatus, holdsGoods } from '../promotion/groupons'
import { draws } from '../promotion/lottery'
import { promotionUses } from '../promotion/promotions'
import { luck } from '../tools/luck'
import { roundYuan, total } from '../tools/money'
import { table } from '../tools/table'
import { isCardLine, issueCards } from './bought-cards'
import { pastOrders } from './history'
import {
  ownMoneyOf,
  bookPast,
  earningOf,
  paidWith,
  paymentCents,
  refillGiftCards,
  settleOrder,
  type Earning,
} from './order-money'
import { isBrought, isPaidBack, isTakenAtOnce, isNeverSent, partOfLine, partsToReceive } from './order-parts'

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
  /** Of a combination's parts the first says how many were bought, and the others none. */
  sets?: number
  /** In cents: what all its pieces came to in the end. */
  paid?: number
  storeId?: number
  /** When a service is wanted. */
  serviceTime?: string
  /** Its extras and parts; of a combination the first has it for all. */
  choice?: Choice
  /** The live in which it was seen. */
  liveId?: number
  /** The captain's group that it counts for, where that isn't the order's. */
  hermesOrderCode?: string
  /** As an add-on or a gift: its `HermesType`. */
  addedAs?: number
  /** In cents: what after-sales gave back for it, however it was paid, and how much of that in money. */
  refunded?: number
  refundedCash?: number
  /** So many of its pieces went back. */
  returned?: number
  /** At a station, for the buyer's code. */
  handedOut?: number
}

/** Cart, checkout and order count alike: what comes along isn't bought, and a combination is one piece. */
export const piecesBought = ({ num, sets = num, addedAs }: OrderLine) => (addedAs ? 0 : sets)

/** One store's share of an order, which goes its own way. */
export interface OrderPart {
  storeId: number
  delivery: string
  /** One of `deliveryIds`. */
  deliveryId?: number
  /** Where the buyer fetches it. */
  pickupPoint?: { name: string; address: string; latitude: number; longitude: number }
  /** Day and hours. */
  expected?: string
  pickupMobile?: string
  note?: string
  invoice?: Record<string, unknown>
  /** In cents: what its freight costs, however it is paid, and what is paid for all of it in money. */
  freight?: number
  final?: number
  /** The goods have left the store, or lie ready there. */
  sentAt?: number
  /** What was brought has come. */
  receivedAt?: number
  /** All that waited for the buyer has been fetched. */
  collectedAt?: number
}

/** What an order comes to, in cents. */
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
  /** What the goods of a picking card were worth. */
  pickingCard?: number
  final: number
}

/** The rest of a pre-sale is due days after its deposit. In cents. */
export interface PreSale {
  price: number
  deposit: number
  /** What the deposit counts for in the end. */
  swell: number
  balance: number
  /** When the balance can be paid. */
  from: number
  until: number
  sentWithin: number
  returnsDeposit?: boolean
  depositPaidAt?: number
}

/** What an order has taken, and gives back when it is cancelled. */
export interface Taken {
  stock: Departure[]
  promotions: { promotionId: number; skuId: number; num: number }[]
  couponIds: number[]
  codeIds: number[]
  /** Also those that goods cost. */
  points: number
  commission: number
  wallet: number
  giftCards: { id: number; amount: number }[]
  /** Its code. */
  pickingCard?: string
  /** Won in lotteries. */
  prizeIds?: number[]
  bargainId?: number
}

/** Goods keep the name, picture and price that they were bought at. */
export interface Order {
  code: string
  memberId: number
  status: number
  /** 0 the mall; 1 group buying, 6 points, 7 scan and go, 9 a pre-sale, 17 community group buying. */
  source: number
  storeId: number
  lines: OrderLine[]
  deliveryFee: number
  receiver: { name: string; mobile: string; address: string; latitude?: number; longitude?: number }
  createdAt: number
  paidAt?: number
  doneAt?: number
  /** So much more time the member has asked for, to confirm the receipt. */
  delayedDays?: number
  cancelledAt?: number
  /** An after-sale case is open. */
  isAfterSale?: boolean
  /** When that was so. */
  afterSales?: { from: number; to?: number }[]
  parts: OrderPart[]
  bill?: Bill
  taken?: Taken
  preSale?: PreSale
  /** What the goods cost beside money. */
  pointsPrice?: number
  /** Paid when it arrives. */
  isPaidLater?: boolean
  campaignId?: number
  /** Of people who buy together. */
  groupCode?: string
  /** The captain's group that a neighbour has bought with, and where the goods are picked up. */
  hermesOrderCode?: string
  stationId?: number
  /** When luck has chosen it among those who want to try the goods. */
  drawnAt?: number
  /** Of those whose link or group brought the buyer. */
  earnings?: Earning[]
  /** In cents: the money that after-sales gave back. */
  refunded?: number
  cancelReason?: string
  /** The member doesn't want to see it any more; the shop's books do. */
  isHidden?: boolean
}

const payWithin = 30 * minute

export function preSaleStatus({ preSale, paidAt }: Order) {
  if (!preSale) return undefined
  if (paidAt) return presellStatus.paid
  if (!preSale.depositPaidAt) return presellStatus.depositDue
  return now() < preSale.from ? presellStatus.waiting : presellStatus.balanceDue
}

/** In cents: what can be paid now. */
export function dueOf(order: Order) {
  if (order.status !== orderStatus.toPay) return 0
  const stage = preSaleStatus(order)
  if (stage === presellStatus.waiting) return 0
  if (stage) return stage === presellStatus.depositDue ? order.preSale!.deposit : order.preSale!.balance
  return paymentCents(order)
}

/** When the order ends by itself, unless this is paid. */
export const deadlineOf = ({ createdAt, preSale }: Order) =>
  preSale?.depositPaidAt ? preSale.until : createdAt + payWithin

/** So many days after the receipt, or else after the last parcel, if any was sent. Those of an after-sale don't count. */
export function daysLater({ doneAt, parts, afterSales = [] }: Order, days: number) {
  const start = doneAt ?? (Math.max(...parts.map(({ sentAt = 0 }) => sentAt)) || Infinity)
  return start + days * day + total(afterSales.map(({ from, to = now() }) => Math.max(0, to - Math.max(from, start))))
}

/** From then on the goods count as received. */
export const receivedUntil = (order: Order) => daysLater(order, 10 + (order.delayedDays ?? 0))

let lastCode = 0

/** The day and time of the order, and never the same twice. */
export function newOrderCode(time = now()) {
  lastCode = Math.max(lastCode + 1, Number(timeText(time).slice(2).replace(/\D/g, '')) * 1000)
  return String(lastCode)
}

export function orderLine(id: number, product: Product, sku: Sku, num: number): OrderLine {
  const { pays } = priceOf(product, sku)
  return {
    id,
    skuId: sku.id,
    productId: product.id,
    name: product.name,
    picture: sku.picture,
    options: optionText(sku),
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

function receiverOfFriend(memberId: number) {
  const { nickname, mobile } = memberById(memberId)!
  return { name: nickname, mobile, address: '上海市徐汇区衡山路56号' }
}

/** The demo member's own come first. */
const demoOrders = () =>
  pastOrders()
    .map(({ state, age, goods, price, factor = 1, own, earners, parts, sentAt, ...given }, place): Order => {
      const createdAt = now() - age
      const [[{ storeId }]] = goods
      const order: Order = {
        code: newOrderCode(createdAt),
        memberId: 10001,
        status: orderStatus[state],
        source: orderSource.mall,
        storeId,
        // Accounts tell of these orders, so that their prices don't go by the promotions of this hour.
        lines: goods.map(([product, num], at) => {
          const [sku] = product.skus
          return { ...orderLine(place * 10 + at + 1, product, sku, num), price: price ?? roundYuan(sku.price * factor) }
        }),
        parts: (parts ?? [{ storeId, delivery: '普通快递' }]).map((part) => ({ ...part, sentAt })),
        deliveryFee: 0,
        receiver: given.memberId ? receiverOfFriend(given.memberId) : demoReceiver,
        createdAt,
        cancelledAt: state === 'cancelled' ? createdAt + payWithin : undefined,
        ...given,
      }
      order.earnings = earners?.map((earner) => earningOf(...earner, order.lines))
      if (own) Object.assign(order, paidWith(order, own))
      bookPast(order)
      return order
    })
    .toSorted((a, b) => a.memberId - b.memberId)

export const orders = table<Order>('orders', demoOrders)

/** For who keeps nothing of the order. */
export function returnCoupons({ couponIds, codeIds }: Taken) {
  for (const coupon of memberCoupons) if (couponIds.includes(coupon.id)) coupon.usedAt = undefined
  for (const code of memberCodes) if (codeIds.includes(code.id)) code.usedAt = undefined
}

/** Everything that the order has taken goes back to where it came from. */
function giveBack(order: Order, time: number) {
  const { memberId, taken } = order
  const member = memberById(memberId)
  if (!taken || !member) return
  taken.stock.forEach(returnToStock)
  for (const use of taken.promotions) {
    const isSame = (row: (typeof promotionUses)[number]) =>
      row.memberId === memberId && row.promotionId === use.promotionId && row.skuId === use.skuId && row.num === use.num
    const place = promotionUses.findIndex(isSame)
    if (place >= 0) promotionUses.splice(place, 1)
  }
  returnCoupons(taken)
  for (const draw of draws) if (taken.prizeIds?.includes(draw.id)) draw.claimedAt = undefined
  const bargain = bargains.find(({ id }) => id === taken.bargainId)
  if (bargain) bargain.orderCode = undefined
  freePickingCard(taken.pickingCard, memberId)
  const wallet = taken.wallet + refillGiftCards(order.code, taken.giftCards, time)
  book(...ownMoneyOf(order, 'restore', { ...taken, wallet }, { time }))
}

export function cancelOrder(order: Order, reason = '', cancelledAt = now()) {
  giveBack(order, cancelledAt)
  Object.assign(order, { status: orderStatus.cancelled, cancelledAt, cancelReason: reason, taken: undefined })
  settleOrder(order, { time: cancelledAt })
}

/** Who buys with others joins them by paying; when they are complete or too late, a new group begins. */
function joinGroup(order: Order) {
  const campaign = campaignOf(order.campaignId)
  if (campaign?.type !== HermesType.groupBuy) return
  const wanted = groupOf(order)
  if (wanted && groupStatus(wanted) === collageStatuses.forming && !wanted.memberIds.includes(order.memberId)) {
    wanted.memberIds.push(order.memberId)
    return
  }
  const code = `T${randomBytes(5).toString('hex')}`
  buyingGroups.push({ code, campaignId: campaign.id, memberIds: [order.memberId], expiresAt: now() + day })
  order.groupCode = code
}

/** The buyer has the goods, and has paid for them by then. */
export function finishOrder(order: Order, doneAt = now()) {
  Object.assign(order, { status: orderStatus.done, doneAt, paidAt: order.paidAt ?? doneAt })
  settleOrder(order, { time: doneAt })
}

/** What was brought is there; what waits to be fetched still does. */
export function receiveParts(order: Order, receivedAt = now()) {
  for (const part of partsToReceive(order)) part.receivedAt = receivedAt
  finishWhenComplete(order, receivedAt)
}

/** What the member hasn't asked back stays with the shop, and so does what has left it. */
function closeOrder(order: Order, time: number) {
  if (order.taken) Object.assign(order.taken, { points: 0, commission: 0, wallet: 0, giftCards: [] })
  if (order.taken && order.parts.some(({ sentAt }) => sentAt)) order.taken.stock = []
  cancelOrder(order, '商品已全部退款', time)
}

/** What is still not sent by now has been paid back. */
export function finishWhenComplete(order: Order, doneAt = now()) {
  const isThere = (line: OrderLine) => {
    const part = partOfLine(order, line)
    const { sentAt, receivedAt, collectedAt } = part
    return isPaidBack(order, part) || (isBrought(order, line) ? !sentAt || receivedAt : collectedAt)
  }
  if (order.status !== orderStatus.toReceive || !order.lines.every(isThere)) return
  if (order.parts.every((part) => isPaidBack(order, part))) closeOrder(order, doneAt)
  else finishOrder(order, doneAt)
}

/** What it becomes when it is paid, or needn't be yet. */
export function acceptedStatus(order: Order) {
  if (isTakenAtOnce(order) || order.lines.every(isCardLine)) return orderStatus.done
  return order.lines.every((line) => isNeverSent(order, line)) ? orderStatus.toReceive : orderStatus.toShip
}

/** Pays what is due. */
export function payOrder(order: Order) {
  if (preSaleStatus(order) === presellStatus.depositDue) {
    order.preSale!.depositPaidAt = now()
    return
  }
  Object.assign(order, { status: acceptedStatus(order), paidAt: now() })
  joinGroup(order)
  issueCards(order)
  if (order.status === orderStatus.done) finishOrder(order)
  else settleOrder(order)
}

/** A day after the application luck decides who gets the goods to try. */
export const drawnFrom = ({ paidAt = 0 }: Order) => paidAt + day
export const isTrial = ({ campaignId }: Order) => campaignOf(campaignId)?.type === HermesType.trial

export function drawTrial(order: Order, isWon: boolean, drawnAt = now()) {
  order.drawnAt = drawnAt
  if (!isWon) cancelOrder(order, '很遗憾，未中选', drawnAt)
}

const groupOf = ({ groupCode }: Order) => buyingGroups.find(({ code }) => code === groupCode)

/** Friends are still missing. */
export function isGathering(order: Order) {
  const group = groupOf(order)
  return !!order.paidAt && !!group && groupStatus(group) === collageStatuses.forming
}

/** Luck has still to decide whether it becomes an order. */
export const isBeforeDraw = (order: Order) => isTrial(order) && !!order.paidAt && !order.drawnAt

/** It waits for friends, for neighbours, or for luck. */
export function isWaiting(order: Order) {
  const group = groupOf(order)
  return isBeforeDraw(order) || (!!group && groupStatus(group) !== collageStatuses.succeeded) || awaitsNeighbours(order)
}

/** Neighbours' goods go out together. Of several captains' groups, one that has succeeded is enough. */
export function awaitsNeighbours(order: Order) {
  const groups = captainGroupsOf(order)
  return groups.length > 0 && groups.every((group) => holdsGoods(group, orders))
}

/** What became of it without the member, once it is paid for. */
function settlePromotion(order: Order) {
  const group = groupOf(order)
  const neighbours = captainGroupsOf(order)
  if (group && groupStatus(group) === collageStatuses.failed) cancelOrder(order, '拼团失败', group.expiresAt)
  else if (neighbours.length && neighbours.every((group) => captainGroupStatus(group, orders) === 2))
    cancelOrder(order, '活动结束未成团', neighbours[0].endTime)
  else if (isTrial(order) && !order.drawnAt && now() > drawnFrom(order))
    drawTrial(order, luck('trial', order.code) < 0.6, drawnFrom(order))
}

/** Unpaid orders end and sent ones are received by themselves; whoever looks finds it so. */
export function upToDate(order: Order) {
  const deadline = deadlineOf(order)
  if (order.status === orderStatus.toPay && now() > deadline) cancelOrder(order, '超时未支付', deadline)
  if (order.status === orderStatus.toShip) settlePromotion(order)
  const isReceived = !order.isAfterSale && now() > receivedUntil(order)
  if (order.status === orderStatus.toReceive && isReceived) receiveParts(order, receivedUntil(order))
  return order
}

/** What they hold is free again, also for those who don't look at orders. */
export const endUnpaidOrders = () => orders.forEach(upToDate)

/** Something is still to be done for it. */
export const isActive = ({ status, isAfterSale }: Order) =>
  isAfterSale || [orderStatus.toPay, orderStatus.toShip, orderStatus.toReceive].some((active) => active === status)

export const ordersOf = (memberId: number) => orders.filter((order) => order.memberId === memberId).map(upToDate)
export const orderOf = (code: unknown) => {
  const order = orders.find((order) => order.code === String(code))
  return order && upToDate(order)
}
