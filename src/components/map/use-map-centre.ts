import { onScopeDispose, shallowRef } from 'vue'
import type { MapSpot } from './map-spot'

/**
 * Stores the centre of a map, and calls `loadPlaces` to load the places around it. If a finger drags the map several
 * times in a row, `loadPlaces` is called once, for the last centre.
 */
export function useMapCentre(start: MapSpot, loadPlaces: () => unknown) {
  const centre = shallowRef(start)
  let loadTimer: ReturnType<typeof setTimeout> | undefined
  /** Cancels the call of `loadPlaces` that follows a drag. */
  const cancelLoading = () => clearTimeout(loadTimer)
  onScopeDispose(cancelLoading)

  /** Moves the map to a place and calls `loadPlaces` at once. */
  function moveTo(spot: MapSpot) {
    cancelLoading()
    centre.value = spot
    void loadPlaces()
  }
  /** Stores the place to which a finger has dragged the map. Calls `loadPlaces` after 200 ms without another drag. */
  function handleDrag(spot: MapSpot) {
    cancelLoading()
    centre.value = spot
    loadTimer = setTimeout(loadPlaces, 200)
  }
  return { centre, cancelLoading, moveTo, handleDrag }
}
