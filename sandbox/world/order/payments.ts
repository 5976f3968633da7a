import { randomBytes } from 'node:crypto'
import { hour, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/** An attempt to pay an order through a channel. Only the provider, who knows its key, says how it ended. */
export interface Payment {
  /** Known to the app as `orderCodeInner`. */
  id: string
  key: string
  orderCode: string
  memberId: number
  /** In cents. */
  amount: number
  /** Of that the provider pays so much. */
  discount: number
  channel: string
  madeAt: number
  outcome?: 'success' | 'cancel' | 'fail'
}

export const payments = table<Payment>('payments', () => [])

export function addPayment(given: Pick<Payment, 'orderCode' | 'memberId' | 'amount' | 'discount' | 'channel'>) {
  dropRows(payments, ({ madeAt }) => now() - madeAt > 24 * hour)
  const secret = () => randomBytes(12).toString('hex')
  const payment: Payment = { ...given, id: `P${secret()}`, key: secret(), madeAt: now() }
  payments.push(payment)
  return payment
}

export const paymentOf = (id: unknown) => payments.find((payment) => payment.id === id)
