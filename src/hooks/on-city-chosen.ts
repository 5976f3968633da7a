import type { Id } from '@/api/types'
import { onShow } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'

/** Where the shopper looks for a place; kept in the cache as `city` until one is chosen. */
export interface ChosenCity {
  cityName?: string
  cityCode?: Id
  lat?: number
  lon?: number
}

/** Hears of a city that the shopper has chosen for this page alone: the next place is looked for where it was before. */
export function onCityChosen(take: (city: ChosenCity) => void) {
  const before = minCache.get<ChosenCity>('city')
  onShow(() => {
    const city = minCache.get<ChosenCity>('city')
    if (!city || city === before) return
    if (before) minCache.set('city', before)
    else minCache.delete('city')
    take(city)
  })
}
