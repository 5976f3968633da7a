import { onShow, usePage } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'
import { useEventBus } from './use-event-bus'

const regionNow = () => String(getMapInfo().regionCode ?? getMapInfo().cityCode)

/**
 * Goods, prices and stock are those of a region: asks anew when the shopper has chosen another one. `isReturn`: on another
 * page, from which they come back now.
 */
export function useNewPlace(ask: (isReturn: boolean) => unknown): void {
  const page = usePage()
  let region = regionNow()
  function follow(isReturn: boolean) {
    if (page?.isTop.value === false || region === regionNow()) return
    region = regionNow()
    void ask(isReturn)
  }
  onShow(() => follow(true))
  useEventBus('placeChanged', () => follow(false))
}
