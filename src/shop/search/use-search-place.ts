import { shallowRef } from 'vue'
import { onShow } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'

/** Where a search looks. The shopper may choose another place on a page above: only then it is another question. */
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
