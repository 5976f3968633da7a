import { router } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'
import type { CashierParams } from './cashier-params'
import { rememberReportedPayment } from './reported-payment'

/** Time in seconds for which an unfinished payment is saved while the shopper is in another app. */
const savedSeconds = 3600

/**
 * Saves the params of the payment page while the shopper pays in another app, since the phone may close this app
 * meanwhile.
 */
export const saveUnfinishedPayment = (params: CashierParams) => minCache.set('payData', { ...params }, savedSeconds)
export const forgetUnfinishedPayment = () => minCache.delete('payData')
export const findUnfinishedPayment = () => (minCache.has('payData') ? minCache.get('payData') : undefined)

/**
 * Returns the result that the payment app hands back, such as "success". The text is either "code=success&errmsg=" or
 * "success" followed by two spaces.
 */
export const paymentResultIn = (text: string): string => /^(?:.*?code=)?(\w*)/.exec(text)![1]

/**
 * Opens the payment page again if the phone has closed this app while the shopper was paying in another one. Also saves
 * `paymentResult`, since an iPhone delivers it only once, perhaps before the payment page has reopened.
 */
export function reopenCashierIfClosed(paymentResult?: string): void {
  const name = 'OrderConfirmCashier'
  const params = findUnfinishedPayment()
  if (!params) return
  if (paymentResult === 'success') rememberReportedPayment(params.orderCode)
  if (!router.pages.some(({ record }) => record.name === name)) void router.push({ name, params })
}
