/*
 * Drives `useMapCentre` with fake timers, and records the latitude of the centre at each call of
 * `loadPlaces`.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useMapCentre } from './use-map-centre'

test('several drags of the map in a row load the places around the last centre only', () => {
  vi.useFakeTimers()
  const scope = effectScope()
  const placeAt = (latitude: number) => ({ latitude, longitude: 121 })
  const loadedLatitudes: number[] = []
  let map!: ReturnType<typeof useMapCentre>
  scope.run(() => (map = useMapCentre(placeAt(0), () => loadedLatitudes.push(map.centre.value.latitude))))
  for (const latitude of [1, 2, 3]) {
    map.handleDrag(placeAt(latitude))
    // 150 ms is shorter than the delay of 200 ms, so the next drag cancels this one's timer.
    vi.advanceTimersByTime(150)
  }
  expect(loadedLatitudes).toEqual([])
  vi.advanceTimersByTime(1000)
  expect(loadedLatitudes).toEqual([3])

  map.handleDrag(placeAt(4))
  map.cancelLoading()
  map.handleDrag(placeAt(5))
  map.moveTo(placeAt(6))
  map.handleDrag(placeAt(7))
  scope.stop()
  vi.advanceTimersByTime(1000)
  // 4 was cancelled directly, 5 by `moveTo`, which loaded 6 at once, and 7 by the end of the
  // scope.
  expect(loadedLatitudes).toEqual([3, 6])
  vi.useRealTimers()
})
