import { watch } from 'vue'
import { orderSource } from '@/api/codes/order'
import type { Id } from '@/api/types'
import { router as pageStack, useRouter, type Route } from '@/kit/pages'
import { sameId } from '@/utils/same-id'

/** These orders have a list of their own. */
const ownList: number[] = [orderSource.scanAndGo, orderSource.neighbourhood]

/** Leads from a payment to the list that has its order; who came from there is back there. */
export function useWayToOrders() {
  const router = useRouter()
  return (orderCode: Id, source = 0) => {
    const params = ownList.includes(source) ? { source } : {}
    const { pages } = pageStack
    const isList = ({ name, query }: Route) => name === 'MyOrderList' && sameId(query.source, params.source)
    const place = pages.findLastIndex(({ route }) => isList(route.value))
    if (place < 0) return void router.replace({ name: 'MyOrderList', params })
    const { exposed } = pages[place]
    const show = () => exposed.value!.showOrder(orderCode)
    if (exposed.value) show()
    else watch(exposed, show, { once: true }) // after a reload the list is built only now
    router.back(pages.length - 1 - place)
  }
}
