import { onShow, usePage } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'
import { useEventBus } from './use-event-bus'

const currentRegionCode = () => String(getMapInfo().regionCode)

/** Time in ms after which goods count as out of date. The app may stay in the background until the next day. */
const longestAge = 30 * 60_000

/**
 * Calls `reload` to reload goods when the shopper's region has changed, or when the shopper returns more than 30
 * minutes after the last reload. `isReturn` is false if the region changes while the page is open.
 */
export function useGoodsReload(reload: (isReturn: boolean) => unknown): void {
  const page = usePage()
  let region = currentRegionCode()
  let reloadedAt = Date.now()
  function reloadIfOutdated(isReturn: boolean) {
    const isOld = isReturn && Date.now() - reloadedAt > longestAge
    if (page?.isTop.value === false || (region === currentRegionCode() && !isOld)) return
    region = currentRegionCode()
    reloadedAt = Date.now()
    void reload(isReturn)
  }
  onShow(() => reloadIfOutdated(true))
  useEventBus('placeChanged', () => reloadIfOutdated(false))
}
