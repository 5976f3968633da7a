import { transactionDirections } from '@/api/codes/account'
import { incomeAccounts } from '@/api/codes/earning'
import { maskMobile } from '../identity'
import {
  transactionsOf,
  isIncome,
  memberById,
  orders,
  timeText,
  toYuan,
  type AccountKind,
  type Transaction,
} from '../world'

/**
 * Dates are compared as texts, since some requests end a month with a day that doesn't exist, such as 2026-06-31. A
 * last date without a time includes the whole day.
 */
export function isInPeriod(time: number, from: unknown, until: unknown) {
  const text = timeText(time)
  const [first, last] = [from, until].map((bound) => String(bound ?? '').replaceAll('/', '-'))
  return text >= first && (!last || text.slice(0, last.length) <= last)
}

export const transactionsInPeriod = (memberId: number, account: AccountKind, from?: unknown, until?: unknown) =>
  transactionsOf(memberId, account).filter(({ time }) => isInPeriod(time, from, until))

/** Returns the fields that most lists of transactions have. `changeAmount` is in yuan and never negative. */
export const transactionFields = (transaction: Transaction) => ({
  changeAmount: toYuan(transaction.amount),
  changeType: isIncome(transaction) ? transactionDirections.gain : transactionDirections.loss,
  createTime: timeText(transaction.time),
})

/**
 * Returns the order that has caused a transaction on a member's account, and its buyer. A part of the buyer's mobile
 * number is hidden, since another member sees it.
 */
export function orderAndBuyerOf({ orderCode }: Transaction) {
  const order = orders.find(({ code }) => code === orderCode)
  const buyer = memberById(order?.memberId)
  return order && buyer && { order, buyer, mobile: maskMobile(buyer.mobile), orderedAt: timeText(order.createdAt) }
}

export const requestedIncomeAccount = ({ accountType }: Record<string, any>) =>
  Number(accountType) === incomeAccounts.share ? 'share' : 'maker'
