import { goodsOf } from '../goods/goods'
import { rewardOf } from '../goods/price'
import { addBooking, balanceOf, book, settle, type AccountKind, type NewBooking } from '../member/accounts'
import { isCardOver } from '../member/card-codes'
import { giftCards, moveGiftCard } from '../member/gift-cards'
import { now } from '../tools/clock'
import { toCents, spread, total, totalYuan, toYuan } from '../tools/money'
import type { Order, OrderLine, Taken } from './orders'
import type { ReturnCase } from './return-cases'

export const goodsAmount = ({ lines }: Order) => totalYuan(lines.map(({ price, num }) => price * num))

/** What is paid in money; for a pre-sale, deposit and balance together. */
export function paymentCents(order: Order) {
  const { preSale, bill, deliveryFee } = order
  if (preSale) return preSale.deposit + preSale.balance
  return bill ? bill.final : toCents(goodsAmount(order) + deliveryFee)
}
export const paymentAmount = (order: Order) => toYuan(paymentCents(order))

/** In yuan: what these orders have brought the shop, and after-sales haven't given back. */
export const keptAmount = (orders: Order[]) =>
  toYuan(total(orders.map((order) => paymentCents(order) - (order.refunded ?? 0))))

/** In cents: what was paid for a line, however it was paid. */
export const paidFor = ({ preSale }: Order, { paid, price, num }: OrderLine) =>
  preSale ? preSale.deposit + preSale.balance : (paid ?? toCents(price * num))

/** Nothing of it was kept, or nothing paid for it: no more than the cents that dividing it among its pieces has left. */
export function isGivenBack(order: Order, line: OrderLine) {
  const { num, returned = 0, refunded = 0 } = line
  const paid = paidFor(order, line)
  return returned >= num || (!!refunded && paid - refunded < Math.min(num, paid / num))
}

/** What the buyer takes out of accounts of their own for the order, or gets back. */
export type OwnMoney = Pick<Taken, 'points' | 'commission' | 'wallet'>

/** In cents: what the member can pay with as commission. */
export const ownCommission = (memberId: number) => Math.max(0, balanceOf(memberId, 'commission'))

export function ownMoneyOf(
  { code, memberId, pointsPrice }: Pick<Order, 'code' | 'memberId' | 'pointsPrice'>,
  move: 'spend' | 'restore',
  { points, commission, wallet }: OwnMoney,
  own: Pick<NewBooking, 'time' | 'returnCode'> = {},
): NewBooking[] {
  const reason = pointsPrice ? '积分换购' : '订单抵扣'
  const rows = [
    { account: 'points', amount: points, reason },
    { account: 'commission', amount: commission, reason: '下单抵扣佣金' },
    { account: 'wallet', amount: wallet, reason },
  ] as const
  return rows.map((row) => ({ memberId, move, orderCode: code, ...row, ...own }))
}

/**
 * What gift cards have paid goes back to them. One whose time is over couldn't be spent any more: its part, which is the
 * answer, is for the wallet. In cents.
 */
export function refillGiftCards(code: string, cards: Taken['giftCards'], time?: number) {
  const isOver = ({ id }: { id: number }) => giftCards.some((card) => card.id === id && isCardOver(card))
  for (const card of cards) if (!isOver(card)) moveGiftCard(card.id, code, toYuan(card.amount), time)
  return total(cards.filter(isOver).map(({ amount }) => amount))
}

/** By who earns; the keeper of a station has half a captain's part, on the same account. */
const earningWords = {
  commission: '一级分销佣金',
  maker: '小店收入',
  share: '分享收益',
  captain: '团长佣金',
  station: '自提点佣金',
}

/** What somebody gets for the order, because it goes back to them. */
export interface Earning {
  memberId: number
  account: AccountKind
  reason: string
  /** In cents, for each line. */
  shares: number[]
}

export const earningOf = (earner: keyof typeof earningWords, memberId: number, lines: OrderLine[]): Earning => ({
  memberId,
  account: earner === 'station' ? 'captain' : earner,
  reason: earningWords[earner],
  shares: lines.map(
    ({ productId, price, num }) => num * rewardOf(goodsOf(productId)!.product, price, earner === 'station' ? 0.5 : 1),
  ),
})

/**
 * In cents: what a line still earns somebody when so much of what was paid for it has gone back. Of what a coupon has
 * paid in full, the pieces count.
 */
export function shareLeft(
  share: number,
  order: Order,
  line: OrderLine,
  back: Pick<OrderLine, 'refunded' | 'returned'>,
) {
  const paid = paidFor(order, line)
  const gone = paid ? (back.refunded ?? 0) / paid : (back.returned ?? 0) / line.num
  return Math.round(share * (1 - gone))
}

/**
 * Brings all accounts to what the order is worth to them by now. Whoever earns from it has the money frozen from the
 * payment on, and free with the receipt; the buyer gets points and growth with the receipt. What goes back counts for
 * nobody.
 */
export function settleOrder(order: Order, own: Pick<NewBooking, 'time' | 'returnCode'> = {}) {
  const { code: orderCode, memberId, lines, earnings = [], paidAt, doneAt, cancelledAt, refunded = 0 } = order
  const isFree = !!doneAt && !cancelledAt
  const isKept = isFree || (!!paidAt && !cancelledAt)
  const spent = isFree ? Math.floor(toYuan(paymentCents(order) - refunded)) : 0
  const due = [
    ...(['points', 'growth'] as const).map((account) => ({ memberId, account, reason: '购物奖励', amount: spent })),
    ...earnings.map(({ shares, ...earning }) => ({
      ...earning,
      amount: isKept ? total(shares.map((share, place) => shareLeft(share, order, lines[place], lines[place]))) : 0,
    })),
  ]
  for (const one of due) settle({ ...one, ...own, orderCode, isFree })
}

/** How a past order was paid, if not in money alone. */
export function paidWith(order: Order, own: Partial<OwnMoney>): Pick<Order, 'bill' | 'taken'> {
  const nothing = { points: 0, commission: 0, wallet: 0 }
  const taken = { stock: [], promotions: [], couponIds: [], codeIds: [], giftCards: [], ...nothing, ...own }
  if (order.pointsPrice) return { taken }
  const goods = toCents(goodsAmount(order))
  const final = goods - taken.points - taken.commission - taken.wallet
  const cuts = { freight: 0, packaging: 0, deals: 0, coupons: 0, codes: 0, giftCards: 0 }
  return { taken, bill: { goods, ...cuts, ...nothing, ...own, final } }
}

/** What a past order has moved, each at its time. */
export function bookPast(order: Order) {
  const { taken, createdAt, paidAt, doneAt, cancelledAt } = order
  if (taken) ownMoneyOf(order, 'spend', taken, { time: createdAt }).forEach(addBooking)
  if (taken && cancelledAt) ownMoneyOf(order, 'restore', taken, { time: cancelledAt }).forEach(addBooking)
  if (cancelledAt) order.taken = undefined
  settleOrder({ ...order, doneAt: undefined }, { time: paidAt })
  if (doneAt) settleOrder(order, { time: doneAt })
}

/** The buyer has own money back, and the order is worth less to everybody. */
export function bookRefund(
  order: Order,
  { code: returnCode, type, lines, refund }: ReturnCase,
  own: OwnMoney,
  time = now(),
) {
  book(...ownMoneyOf(order, 'restore', own, { time, returnCode }))
  order.refunded = (order.refunded ?? 0) + refund!.cash + refund!.freight
  const inCash = spread(
    refund!.cash + refund!.freight,
    lines.map(({ asked }) => asked),
  )
  for (const [place, { lineId, num, asked }] of lines.entries()) {
    const line = order.lines.find(({ id }) => id === lineId)!
    line.refunded = (line.refunded ?? 0) + asked
    line.refundedCash = (line.refundedCash ?? 0) + inCash[place]
    // Of what a coupon has paid in full nothing else tells that it was given back.
    if (type !== 2 || !paidFor(order, line)) line.returned = (line.returned ?? 0) + num
  }
  settleOrder(order, { time, returnCode })
}
