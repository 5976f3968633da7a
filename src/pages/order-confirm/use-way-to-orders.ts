import { orderSource } from '@/api/order-source'
import { useWayTo } from '@/hooks'

/** These orders have a list of their own. */
const ownList: number[] = [orderSource.scanAndGo, orderSource.neighbourhood]

/** Leads from a payment to the member's orders; who came from them is back there. */
export function useWayToOrders() {
  const wayTo = useWayTo()
  return (source = 0) => wayTo('MyOrderList', ownList.includes(source) ? { source } : {})
}
