import { nextFrame } from '@/kit/next-task'
import type { Route } from '@/kit/pages'
import { useAppStore } from '@/store/modules/app'
import { useTabbarStore } from '@/store/modules/tabbar'
import { globalData } from '@/utils/global-data'
import { trackObject } from '@/utils/track'

/**
 * Parameters that stay in the URLs that are reported. All others are left out, since they may be private, such as a
 * search word or a login.
 */
const harmlessIds = ['mpId', 'hermesId', 'storeId', 'liveId', 'moduleId', 'pageId']

function trackedUrlOf({ aliasPath, query }: Route): string {
  const ids = harmlessIds.filter((name) => /^\w+$/.test(query[name] ?? '')).map((name) => `${name}=${query[name]}`)
  return [aliasPath, ids.join('&')].filter(Boolean).join('?')
}

export function trackPageView(to: Route, from: Route): void {
  globalData.locationUrl = { locationUrlFrom: trackedUrlOf(from), locationUrlTo: trackedUrlOf(to), routerName: to.name }

  const { mpId = '', storeId = '', liveId = '', moduleId = '', id = '', orderCode = '' } = to.query
  const view = {
    ...trackObject,
    pri: mpId,
    store_id: storeId,
    live_id: liveId,
    module_id: moduleId,
    ...(to.name === 'MyPostDetail' && { post_id: id }),
    ...(to.name === 'OrderConfirmCashier' && { oid: orderCode }),
  }
  const { userBehaviorTrack } = useAppStore()
  const isHome = to.name === 'Index'
  void nextFrame().then(() => userBehaviorTrack({ ...view, ev: isHome ? 'home_page' : 'page_jump' }))
  if (!isHome) return
  // Waits a second for the id of the home page, which comes with the tab bar. On the first visit, the tab bar is still
  // loading.
  setTimeout(() => {
    const [first, second] = useTabbarStore().modulesList
    void userBehaviorTrack({ ...view, page_id: first?.pageId || second?.pageId || '', ev: 'page_jump' })
  }, 1000)
}
