import { orderSource } from '@/api/order-source'
import { router as pageStack, useRouter } from '@/kit/pages'

/** These orders have a list of their own. */
const ownList: number[] = [orderSource.scanAndGo, orderSource.neighbourhood]

/** Leads from a payment to the member's orders; who came from them is back there. */
export function useWayToOrders() {
  const router = useRouter()
  return (source = 0) => {
    const above = pageStack.pages.toReversed().findIndex(({ record }) => record.name === 'MyOrderList')
    if (above > 0) router.back(above)
    else void router.replace({ name: 'MyOrderList', params: ownList.includes(source) ? { source } : {} })
  }
}
