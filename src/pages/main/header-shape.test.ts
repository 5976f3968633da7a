/*
 * Checks the header's layout on a 390 px wide screen with a 20 px status bar, from the unscrolled
 * state to far past the end of the shrinking.
 */
import { expect, test, vi } from 'vitest'
import { headerShape } from './header-shape'

vi.mock('@/kit/system', () => ({ systemInfo: { statusBarHeight: 20, windowWidth: 390 } }))

// At 60 px in style 1, `rise` is 60 / 3 = 20, so the height falls from 106 to 86.
test.each([
  { style: 1, scrollTop: 0, height: 106, top: 54, left: 12, width: 366, opacity: 1 },
  { style: 2, scrollTop: 20, height: 106, top: 54, left: 32, width: 306, opacity: 1 - 20 / 46 },
  { style: 1, scrollTop: 60, height: 86, top: 34, left: 40, width: 282, opacity: 0 },
  { style: 2, scrollTop: 5000, height: 72, top: 20, left: 40, width: 282, opacity: 0 },
  { style: 3, scrollTop: 5000, height: 66, top: 20, left: 40, width: 282, opacity: 1 },
])(
  'the home page’s header has the right size and position in style $style, scrolled by $scrollTop',
  ({ style, scrollTop, ...shape }) => {
    expect(headerShape(style, scrollTop)).toEqual(shape)
  },
)
