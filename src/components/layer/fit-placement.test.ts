/*
 * Checks how `fitPlacement` turns a wished placement into one that keeps a 100 by 200 bubble
 * inside a 390 by 800 frame.
 */
import { expect, test } from 'vitest'
import { fitPlacement, type Placement } from './fit-placement'

const frame = { top: 0, left: 0, right: 390, bottom: 800 }
const bubble = { width: 100, height: 200 }
const boxAt = (left: number, top: number) => ({ left, top, right: left + 40, bottom: top + 40 })

// At the foot, 60 px remain below the box, less than the 212 needed for bubble and gap, while 700
// remain above, so the side flips. The centred bubble overhangs by (100 + 40) / 2 = 70, and 345 +
// 70 passes 390.
test.each<[string, Placement, { left: number; top: number }, Placement]>([
  ['in the middle all stays', 'bottom-start', { left: 170, top: 400 }, 'bottom-start'],
  ['at the foot it opens upwards', 'bottom-start', { left: 170, top: 700 }, 'top-start'],
  ['at the top it opens downwards', 'top', { left: 170, top: 50 }, 'bottom'],
  ['at the right edge it grows to the left', 'bottom-start', { left: 340, top: 400 }, 'bottom-end'],
  ['at the left edge it grows to the right', 'bottom-end', { left: 10, top: 400 }, 'bottom-start'],
  ['a centred one leans on the edge that it would pass', 'bottom', { left: 345, top: 400 }, 'bottom-end'],
  ['in a corner both turn', 'bottom', { left: 5, top: 750 }, 'top-start'],
  ['beside the reference', 'right', { left: 340, top: 10 }, 'left-start'],
])('keeps the bubble menu on the screen: %s', (_, wished, { left, top }, shown) => {
  expect(fitPlacement(wished, boxAt(left, top), bubble, frame)).toBe(shown)
})
