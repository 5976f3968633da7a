import { router } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'
import type { CashierParams } from './cashier-params'
import { noteClaim } from './claimed-payment'

/** Within this time the shopper comes back from another app, in seconds. */
const patience = 3600

/** While another app takes the money, the phone may end ours. */
export const keepPayment = (params: CashierParams) => minCache.set('payData', { ...params }, patience)
export const forgetPayment = () => minCache.delete('payData')
export const keptPayment = () => (minCache.has('payData') ? minCache.get('payData') : undefined)

/** What the payment app says in the link that leads back: "code=success&errmsg=", or "success" before two blanks. */
export const outcomeIn = (text: string): string => /^(?:.*?code=)?(\w*)/.exec(text)![1]

/**
 * For whom the payment app leads back, with its word on the payment, to an app that has started anew. An iPhone opens the
 * cashier again by itself, but what led back is told once, and not always to that page.
 */
export function reopenCashier(outcome?: string): void {
  const name = 'OrderConfirmCashier'
  const params = keptPayment()
  if (!params) return
  if (outcome === 'success') noteClaim(params.orderCode)
  if (!router.pages.some(({ record }) => record.name === name)) void router.push({ name, params })
}
