import { onShow, usePage } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'
import { useEventBus } from './use-event-bus'

const regionNow = () => String(getMapInfo().regionCode)

/** Time in ms after which goods count as out of date. The app may stay in the background until the next day. */
const longestKept = 30 * 60_000

/**
 * Calls `ask` to reload goods when the shopper's region has changed, or when the shopper returns more than 30 minutes
 * after the last reload. Prices and stock depend on both the region and the day.
 * `isReturn` is true if the shopper returns from another page or app, and false if the region changes while the page is
 * open.
 */
export function useNewPlace(ask: (isReturn: boolean) => unknown): void {
  const page = usePage()
  let region = regionNow()
  let askedAt = Date.now()
  function follow(isReturn: boolean) {
    const isOld = isReturn && Date.now() - askedAt > longestKept
    if (page?.isTop.value === false || (region === regionNow() && !isOld)) return
    region = regionNow()
    askedAt = Date.now()
    void ask(isReturn)
  }
  onShow(() => follow(true))
  useEventBus('placeChanged', () => follow(false))
}
