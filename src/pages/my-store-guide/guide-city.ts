import { shallowRef } from 'vue'
import { type ChosenCity } from '@/api/types'
import { usePageAnswer } from '@/hooks'
import { onShow } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'
import { minCache } from '@/utils/min-cache'

/** Where guides are looked for: in the city that was chosen for them last, else where the member shops. */
const readCity = (): ChosenCity => minCache.get('guideCity') ?? getMapInfo()

export function useGuideCity() {
  const city = shallowRef(readCity())
  onShow(() => void (city.value = readCity()))
  const askCity = usePageAnswer('selectCity', (other) => void minCache.set('guideCity', other))
  return { city, chooseCity: () => askCity({ name: 'PositionChooseCity' }) }
}
