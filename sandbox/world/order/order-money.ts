import { returnTypes } from '@/api/codes/return'
import { productAndSkuById } from '../goods/goods'
import { sharingRewardOf } from '../goods/price'
import {
  addTransaction,
  balanceOf,
  addTransactionsIfCovered,
  setOrderEarning,
  type AccountKind,
  type NewTransaction,
} from '../member/accounts'
import { isCardExpired } from '../member/prepaid-cards'
import { giftCards, changeGiftCardBalance } from '../member/gift-cards'
import { now } from '../tools/clock'
import { toCents, divideByWeights, total, totalYuan, toYuan } from '../tools/money'
import type { Order, OrderLine, UsedByOrder } from './orders'
import type { ReturnCase } from './return-cases'

export const goodsAmount = ({ lines }: Order) => totalYuan(lines.map(({ price, num }) => price * num))

/** Returns the amount that is paid in money, in cents. For a pre-sale, this is the deposit and the balance together. */
export function paymentCents(order: Order) {
  const { preSale, bill, deliveryFee } = order
  if (preSale) return preSale.deposit + preSale.balance
  return bill ? bill.final : toCents(goodsAmount(order) + deliveryFee)
}
export const paymentYuan = (order: Order) => toYuan(paymentCents(order))

/** Returns the amount in yuan that the shop has received for these orders in money, minus refunds. */
export const netRevenueOf = (orders: Order[]) =>
  toYuan(total(orders.map((order) => paymentCents(order) - (order.refunded ?? 0))))

/**
 * Returns what was paid for an order line, in cents. Includes payments with points, commission, wallet and gift cards,
 * but not the part that a coupon or a picking card has paid.
 */
export const amountPaidForLine = ({ preSale }: Order, { paid, price, num }: OrderLine) =>
  preSale ? preSale.deposit + preSale.balance : (paid ?? toCents(price * num))

/** Whether all pieces of a line were returned, or all of its price was refunded, except for a rounding difference. */
export function isLineReturnedOrRefunded(order: Order, line: OrderLine) {
  const { num, returned = 0, refunded = 0 } = line
  const paid = amountPaidForLine(order, line)
  return returned >= num || (!!refunded && paid - refunded < Math.min(num, paid / num))
}

/** Points, commission and wallet money that the buyer pays for an order, or gets back. */
export type OwnMoney = Pick<UsedByOrder, 'points' | 'commission' | 'wallet'>

/** Returns the commission with which the member can pay, in cents. */
export const spendableCommissionOf = (memberId: number) => Math.max(0, balanceOf(memberId, 'commission'))

export function ownMoneyTransactions(
  { code, memberId, pointsPrice }: Pick<Order, 'code' | 'memberId' | 'pointsPrice'>,
  move: 'spend' | 'restore',
  { points, commission, wallet }: OwnMoney,
  fields: Pick<NewTransaction, 'time' | 'returnCode'> = {},
): NewTransaction[] {
  const reason = pointsPrice ? '积分换购' : '订单抵扣'
  const rows = [
    { account: 'points', amount: points, reason },
    { account: 'commission', amount: commission, reason: '下单抵扣佣金' },
    { account: 'wallet', amount: wallet, reason },
  ] as const
  return rows.map((row) => ({ memberId, move, orderCode: code, ...row, ...fields }))
}

/**
 * Refunds gift cards that have paid for an order. Returns in cents what expired cards should have got, so that the
 * caller can pay it into the wallet.
 */
export function refundToGiftCards(orderCode: string, cards: UsedByOrder['giftCards'], time?: number) {
  const isExpired = ({ id }: { id: number }) => giftCards.some((card) => card.id === id && isCardExpired(card))
  for (const card of cards) if (!isExpired(card)) changeGiftCardBalance(card.id, orderCode, toYuan(card.amount), time)
  return total(cards.filter(isExpired).map(({ amount }) => amount))
}

/**
 * Texts for the transactions of members who earn by an order, by the type of earning. `station` is earned for handing
 * out the goods of a neighbours' purchase.
 */
const earningReasons = {
  commission: '一级分销佣金',
  maker: '小店收入',
  share: '分享收益',
  captain: '团长佣金',
  station: '自提点佣金',
}

/** Amount that a member earns by an order, for having brought the buyer or for handing out the goods. */
export interface Earning {
  memberId: number
  account: AccountKind
  reason: string
  /** Earnings for each order line, in cents. */
  shares: number[]
}

export const makeEarning = (type: keyof typeof earningReasons, memberId: number, lines: OrderLine[]): Earning => ({
  memberId,
  account: type === 'station' ? 'captain' : type,
  reason: earningReasons[type],
  shares: lines.map(
    ({ productId, price, num }) =>
      num * sharingRewardOf(productAndSkuById(productId)!.product, price, type === 'station' ? 0.5 : 1),
  ),
})

/**
 * Returns what a member still earns by an order line after refunds, in cents. If a coupon has paid for everything, no
 * money is refunded, so the returned pieces count instead.
 */
export function earningAfterRefunds(
  share: number,
  order: Order,
  line: OrderLine,
  refunds: Pick<OrderLine, 'refunded' | 'returned'>,
) {
  const paid = amountPaidForLine(order, line)
  const refundedPortion = paid ? (refunds.refunded ?? 0) / paid : (refunds.returned ?? 0) / line.num
  return Math.round(share * (1 - refundedPortion))
}

/**
 * Adjusts the accounts of all members to what the order is worth to them now.
 * - Members who earn by the order: the money is frozen after the payment, and can be used after the receipt.
 * - The buyer gets points and growth points after the receipt.
 * - Refunded amounts bring nothing to anybody.
 */
export function updateAccountsForOrder(order: Order, fields: Pick<NewTransaction, 'time' | 'returnCode'> = {}) {
  const { code: orderCode, memberId, lines, earnings = [], paidAt, doneAt, cancelledAt, refunded = 0 } = order
  const isFree = !!doneAt && !cancelledAt
  const isKept = isFree || (!!paidAt && !cancelledAt)
  const spent = isFree ? Math.floor(toYuan(paymentCents(order) - refunded)) : 0
  const due = [
    ...(['points', 'growth'] as const).map((account) => ({ memberId, account, reason: '购物奖励', amount: spent })),
    ...earnings.map(({ shares, ...earning }) => ({
      ...earning,
      amount: isKept
        ? total(shares.map((share, index) => earningAfterRefunds(share, order, lines[index], lines[index])))
        : 0,
    })),
  ]
  for (const one of due) setOrderEarning({ ...one, ...fields, orderCode, isFree })
}

/** Returns the payment fields of a demo order that was paid with points, commission or wallet money. */
export function demoPaymentFields(order: Order, ownMoney: Partial<OwnMoney>): Pick<Order, 'bill' | 'taken'> {
  const nothing = { points: 0, commission: 0, wallet: 0 }
  const taken = { stock: [], promotions: [], couponIds: [], codeIds: [], giftCards: [], ...nothing, ...ownMoney }
  if (order.pointsPrice) return { taken }
  const goods = toCents(goodsAmount(order))
  const final = goods - taken.points - taken.commission - taken.wallet
  const cuts = { freight: 0, packaging: 0, deals: 0, coupons: 0, codes: 0, giftCards: 0 }
  return { taken, bill: { goods, ...cuts, ...nothing, ...ownMoney, final } }
}

/** Adds the transactions of a demo order to the members' accounts, each with the time at which it happened. */
export function addDemoOrderTransactions(order: Order) {
  const { taken, createdAt, paidAt, doneAt, cancelledAt } = order
  if (taken) ownMoneyTransactions(order, 'spend', taken, { time: createdAt }).forEach(addTransaction)
  if (taken && cancelledAt) ownMoneyTransactions(order, 'restore', taken, { time: cancelledAt }).forEach(addTransaction)
  if (cancelledAt) order.taken = undefined
  updateAccountsForOrder({ ...order, doneAt: undefined }, { time: paidAt })
  if (doneAt) updateAccountsForOrder(order, { time: doneAt })
}

/**
 * Records a refund: the buyer gets back points, commission and wallet money, and the members who earn by the order earn
 * less.
 */
export function recordRefund(
  order: Order,
  { code: returnCode, type, lines, refund }: ReturnCase,
  ownMoney: OwnMoney,
  time = now(),
) {
  addTransactionsIfCovered(...ownMoneyTransactions(order, 'restore', ownMoney, { time, returnCode }))
  order.refunded = (order.refunded ?? 0) + refund!.cash + refund!.freight
  const inCash = divideByWeights(
    refund!.cash + refund!.freight,
    lines.map(({ asked }) => asked),
  )
  for (const [index, { lineId, num, asked }] of lines.entries()) {
    const line = order.lines.find(({ id }) => id === lineId)!
    line.refunded = (line.refunded ?? 0) + asked
    line.refundedCash = (line.refundedCash ?? 0) + inCash[index]
    // If a coupon has paid for the whole line, no money is refunded. Only `returned` then shows that the goods were
    // given back.
    if (type !== returnTypes.refundSent || !amountPaidForLine(order, line)) line.returned = (line.returned ?? 0) + num
  }
  updateAccountsForOrder(order, { time, returnCode })
}
