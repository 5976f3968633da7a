import { watch } from 'vue'
import { orderSource } from '@/api/codes/order'
import type { Id } from '@/api/types'
import { router as pageStack, useRouter, type Route } from '@/kit/pages'
import { sameId } from '@/utils/same-id'

/**
 * Sources of orders, such as scanning goods in a store, that have an order list of their own. Their orders aren't in
 * the main list.
 */
const sourcesWithOwnList: number[] = [orderSource.scanAndGo, orderSource.neighbourhood]

/**
 * Returns a function that opens the list in which an order appears. If this list is already open below the current
 * page, the function goes back to it.
 */
export function useOpenOrderList() {
  const router = useRouter()
  return (orderCode: Id, source = 0) => {
    const params = sourcesWithOwnList.includes(source) ? { source } : {}
    const { pages } = pageStack
    const isListOfOrder = ({ name, query }: Route) => name === 'MyOrderList' && sameId(query.source, params.source)
    const index = pages.findLastIndex(({ route }) => isListOfOrder(route.value))
    if (index < 0) return void router.replace({ name: 'MyOrderList', params })
    const { exposed } = pages[index]
    const showOrderInList = () => exposed.value!.showOrder(orderCode)
    if (exposed.value) showOrderInList()
    else watch(exposed, showOrderInList, { once: true }) // after a reload, the page with the list is created only when it is shown
    router.back(pages.length - 1 - index)
  }
}
