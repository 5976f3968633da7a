import { onShow, usePage } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'
import { useEventBus } from './use-event-bus'

const regionNow = () => String(getMapInfo().regionCode)

/** In ms. The app may lie in the background until the next day. */
const longestKept = 30 * 60_000

/**
 * Goods, prices and stock are those of a region and of the day: asks anew when the shopper has chosen another region, or
 * comes back after a long while. `isReturn`: they were on another page, or in another app.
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
