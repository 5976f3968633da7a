import { shallowRef } from 'vue'
import { onShow } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'

/**
 * Returns the place for which a search is made. It changes only if the shopper has chosen another place. A mere return
 * to the page therefore starts no new search.
 */
export function useSearchPlace() {
  const place = shallowRef(getMapInfo())
  function followPlace() {
    const now = getMapInfo()
    const { regionCode, longitude, latitude } = place.value
    if (now.regionCode !== regionCode || now.longitude !== longitude || now.latitude !== latitude) place.value = now
  }
  onShow(followPlace)
  return { place, followPlace }
}
