import { useRouter } from '@/kit/pages'
import type { CashierParams } from './cashier-params'

/** Opens the app's payment page. With `replace`, the shopper can't go back from there to the current page. */
export function useCashier() {
  const router = useRouter()
  const goCashier = (params: CashierParams, { replace = false } = {}): Promise<void> =>
    router[replace ? 'replace' : 'push']({ name: 'OrderConfirmCashier', params: { ...params } })
  return { goCashier }
}
