import type { ChosenCity } from '@/api/types'
import { onShow } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'

/** Hears of a city that the shopper has chosen for this page alone: the next place is looked for where it was before. */
export function onCityChosen(take: (city: ChosenCity) => void) {
  const before = minCache.get('city')
  onShow(() => {
    const city = minCache.get('city')
    if (!city || city === before) return
    if (before) minCache.set('city', before)
    else minCache.delete('city')
    take(city)
  })
}
