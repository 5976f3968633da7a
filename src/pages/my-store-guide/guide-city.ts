import { shallowRef, type Ref } from 'vue'
import { type ChosenCity } from '@/api/types'
import { onCityChosen } from '@/shop/address/on-city-chosen'
import { onShow } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'

let chosen: ChosenCity | undefined

/** Where guides are looked for: in the city that was chosen for them last, else where the member shops. */
const readCity = (): ChosenCity => chosen ?? minCache.get('location') ?? {}

export function useGuideCity(): Ref<ChosenCity> {
  const city = shallowRef(readCity())
  onCityChosen((other) => (chosen = other))
  onShow(() => void (city.value = readCity()))
  return city
}
