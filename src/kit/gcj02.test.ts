import { expect, it } from 'vitest'
import { toGcj02 } from './gcj02'

it.each([
  ['Shanghai', [31.1774276, 121.5272106], [31.175304, 121.531542]],
  ['Shenzhen', [22.543847, 113.912316], [22.540796, 113.917176]],
  ['Beijing', [39.911954, 116.377817], [39.913345, 116.384047]],
  ['Paris, where maps are not shifted', [48.8566, 2.3522], [48.8566, 2.3522]],
])('shifts a position as Chinese maps need it: %s', (_, [latitude, longitude], [north, east]) => {
  // A position from a browser has getters instead of own fields, so `{ ...position }` is empty.
  const record = Object.create({ latitude, longitude }) as { latitude: number; longitude: number }
  const point = { ...toGcj02(record) }
  expect(point.latitude).toBeCloseTo(north, 5)
  expect(point.longitude).toBeCloseTo(east, 5)
})
