import { orderSource } from '@/api/order-source'
import { useBackToTab } from '@/hooks'
import { onBackPress, router as pageStack, useRouter, type PageName } from '@/kit/pages'

const homes: Record<number, PageName> = {
  [orderSource.scanAndGo]: 'MyScanShoppingIndex',
  [orderSource.neighbourhood]: 'CommunityGrouponMine',
}

/** Back leads from the orders to where their kind is at home, not to the payment that made the latest. */
export function useWayHome(source?: number): void {
  const name = source && homes[source]
  if (!name) return useBackToTab('Mine')
  const router = useRouter()
  onBackPress(() => {
    if (pageStack.pages.at(-2)?.record.name === name) return
    void router.replace({ name })
    return false
  })
}
