import { useRouter } from '@/kit/pages'
import type { CashierParams } from './cashier-params'

/**
 * Returns a function that opens the app's payment page, which is called `Cashier`. `replace` removes the current page,
 * so that the shopper can't go back to it.
 */
export function useCashier() {
  const router = useRouter()
  const goCashier = (params: CashierParams, { replace = false } = {}): Promise<void> =>
    router[replace ? 'replace' : 'push']({ name: 'OrderConfirmCashier', params: { ...params } })
  return { goCashier }
}
