import { randomBytes } from 'node:crypto'
import { hour, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/**
 * Attempt to pay an order through a payment provider. Only the provider knows the `key`, and so only the provider can
 * report the outcome.
 */
export interface Payment {
  /** Id of the payment, which the app calls `orderCodeInner`. */
  id: string
  key: string
  orderCode: string
  memberId: number
  /** Amount in cents. */
  amount: number
  /** Part of the amount that the provider pays as a discount, in cents. */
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
