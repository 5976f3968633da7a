import { onScopeDispose, shallowRef } from 'vue'
import type { MapSpot } from './map-spot'

/** What lies around the middle of a map: who drags three times in a row wants to know what is at the end. */
export function useMapCentre(start: MapSpot, ask: () => unknown) {
  const centre = shallowRef(start)
  let pause: ReturnType<typeof setTimeout> | undefined
  const stay = () => clearTimeout(pause)
  onScopeDispose(stay)

  /** The map goes there. */
  function show(spot: MapSpot) {
    stay()
    centre.value = spot
    void ask()
  }
  /** A finger has moved it there. */
  function follow(spot: MapSpot) {
    stay()
    centre.value = spot
    pause = setTimeout(ask, 200)
  }
  return { centre, stay, show, follow }
}
