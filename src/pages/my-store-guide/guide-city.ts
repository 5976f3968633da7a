import { shallowRef } from 'vue'
import { type ChosenCity } from '@/api/types'
import { usePageResult } from '@/hooks'
import { onShow } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'
import { minCache } from '@/utils/min-cache'

/**
 * Returns the city in which the shopper looks for a store with a personal shopping guide: the city last chosen for
 * this, or else the city of the shopper's current area.
 */
const currentGuideCity = (): ChosenCity => minCache.get('guideCity') ?? getMapInfo()

export function useGuideCity() {
  const city = shallowRef(currentGuideCity())
  onShow(() => void (city.value = currentGuideCity()))
  const openCityPage = usePageResult('selectCity', (newCity) => void minCache.set('guideCity', newCity))
  return { city, chooseCity: () => openCityPage({ name: 'PositionChooseCity' }) }
}
