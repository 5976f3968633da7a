import { onShow, usePage } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'
import { useEventBus } from './use-event-bus'

const regionNow = () => String(getMapInfo().regionCode ?? getMapInfo().cityCode)

/** Goods, prices and stock are those of a region: asks anew when the shopper has chosen another one. */
export function useNewPlace(ask: () => unknown): void {
  const page = usePage()
  let region = regionNow()
  function follow() {
    if (page?.isTop.value === false || region === regionNow()) return
    region = regionNow()
    void ask()
  }
  onShow(follow)
  useEventBus('placeChanged', follow)
}
