import { useRouter } from '@/kit/pages'
import type { CashierParams } from './cashier-params'

/** Every payment goes through the cashier. It replaces a page that the shopper shall not come back to. */
export function useCashier() {
  const router = useRouter()
  const goCashier = (params: CashierParams, { replace = false } = {}): Promise<void> =>
    router[replace ? 'replace' : 'push']({ name: 'OrderConfirmCashier', params: { ...params } })
  return { goCashier }
}
