import { router } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'
import type { CashierParams } from './cashier-params'
import { noteClaim } from './claimed-payment'

/** Within this time the shopper comes back from another app, in seconds. */
const patience = 3600

/** While another app takes the money, the phone may end ours. */
export const keepPayment = (params: CashierParams) => minCache.set('payData', { ...params }, patience)
export const forgetPayment = () => minCache.delete('payData')

/** For whom the payment app leads back, with its word on the payment, to an app that has lost its cashier. */
export function reopenCashier(outcome?: string): void {
  const name = 'OrderConfirmCashier'
  const params = minCache.has('payData') && minCache.get('payData')
  if (!params || router.pages.some(({ record }) => record.name === name)) return
  if (outcome === 'success') noteClaim(params.orderCode)
  void router.push({ name, params })
}
