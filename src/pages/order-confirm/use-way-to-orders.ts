import { orderSource } from '@/api/codes/order'
import { useReturn } from '@/hooks'

/** These orders have a list of their own. */
const ownList: number[] = [orderSource.scanAndGo, orderSource.neighbourhood]

/** Leads from a payment to the member's orders; who came from them is back there. */
export function useWayToOrders() {
  const returnTo = useReturn()
  return (source = 0) => returnTo({ name: 'MyOrderList', params: ownList.includes(source) ? { source } : {} })
}
