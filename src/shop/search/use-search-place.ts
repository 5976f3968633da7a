import { shallowRef } from 'vue'
import { onShow } from '@/kit/pages'
import { getMapInfo } from '@/store/shop'

/**
 * Returns the place for which a search is made, and updates it when the shopper comes back to the page. If the place is
 * still the same, so is the object, and no new search starts.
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
