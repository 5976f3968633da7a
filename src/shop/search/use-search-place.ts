import { shallowRef } from 'vue'
import { onShow } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'

/**
 * Returns the place for which a search is made. The place is updated when the shopper comes back to the page, and when
 * `updatePlace` is called. If the shopper still shops for the same place, the object stays the same, so that no new
 * search starts.
 */
export function useSearchPlace() {
  const place = shallowRef(getMapInfo())
  function updatePlace() {
    const currentPlace = getMapInfo()
    const { regionCode, longitude, latitude } = place.value
    if (
      currentPlace.regionCode !== regionCode ||
      currentPlace.longitude !== longitude ||
      currentPlace.latitude !== latitude
    )
      place.value = currentPlace
  }
  onShow(updatePlace)
  return { place, updatePlace }
}
