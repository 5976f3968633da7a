import { changeTypes } from '@/api/codes/account'
import { incomeAccounts } from '@/api/codes/earning'
import { maskMobile } from '../identity'
import { bookingsOf, isGain, memberById, orders, timeText, toYuan, type AccountKind, type Booking } from '../world'

/** Days and times come with "-" or "/", the last day without its hours too, and be it the 31st of June. */
export function isWithin(time: number, from: unknown, until: unknown) {
  const text = timeText(time)
  const [first, last] = [from, until].map((bound) => String(bound ?? '').replaceAll('/', '-'))
  return text >= first && (!last || text.slice(0, last.length) <= last)
}

/** The latest first. */
export const movementsOf = (memberId: number, account: AccountKind, from?: unknown, until?: unknown) =>
  bookingsOf(memberId, account).filter(({ time }) => isWithin(time, from, until))

/** As all lists of money have it: yuan without a sign. */
export const changeOf = (booking: Booking) => ({
  changeAmount: toYuan(booking.amount),
  changeType: isGain(booking) ? changeTypes.gain : changeTypes.loss,
  createTime: timeText(booking.time),
})

/** The order behind a movement, and who bought it; others see no whole number. */
export function purchaseOf({ orderCode }: Booking) {
  const order = orders.find(({ code }) => code === orderCode)
  const buyer = memberById(order?.memberId)
  return order && buyer && { order, buyer, mobile: maskMobile(buyer.mobile), orderedAt: timeText(order.createdAt) }
}

export const incomeAccount = ({ accountType }: Record<string, any>) =>
  Number(accountType) === incomeAccounts.share ? 'share' : 'maker'
