import { useRouter } from '@/kit/pages'
import type { CashierParams } from './cashier-params'

/**
 * Returns a function that opens the cashier, the page for all payments. `replace` removes the current page, so that the
 * shopper can't return to it.
 */
export function useCashier() {
  const router = useRouter()
  const goCashier = (params: CashierParams, { replace = false } = {}): Promise<void> =>
    router[replace ? 'replace' : 'push']({ name: 'OrderConfirmCashier', params: { ...params } })
  return { goCashier }
}
