import { randomBytes } from 'node:crypto'
import { hour, now } from '../tools/clock'
import { dropRows, table } from '../tools/table'

/**
 * Attempt to pay through a payment provider. A report of the outcome counts only with the right `key`, which the
 * provider gets from the app.
 */
export interface Payment {
  /** Id of the payment, which the app calls `orderCodeInner`. */
  id: string
  key: string
  orderCode: string
  memberId: number
  /** Amount in cents, before the `discount`. */
  amount: number
  /** Part of the amount that the provider pays as a discount, in cents. */
  discount: number
  channel: string
  madeAt: number
  outcome?: 'success' | 'cancel' | 'fail'
}

export const payments = table<Payment>('payments', () => [])

export function startPayment(given: Pick<Payment, 'orderCode' | 'memberId' | 'amount' | 'discount' | 'channel'>) {
  dropRows(payments, ({ madeAt }) => now() - madeAt > 24 * hour)
  const randomSecret = () => randomBytes(12).toString('hex')
  const payment: Payment = { ...given, id: `P${randomSecret()}`, key: randomSecret(), madeAt: now() }
  payments.push(payment)
  return payment
}

export const paymentById = (id: unknown) => payments.find((payment) => payment.id === id)
