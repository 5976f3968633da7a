import {
  dayNightColor,
  nightAwareGround,
  nightAwareInk,
  luminanceOf,
  rgbPartsOf,
  readableInkOn,
  type Color,
} from './night-aware-colors'
import { toCssColor } from './theme'

/*
 * Functions that the app's first screen doesn't need. So they aren't in `night-aware-colors.ts`, which is loaded first.
 */

/**
 * Returns the retailer's colours for a box and the text in it. At night, a dark box and its light text exchange their
 * colours, since the box couldn't be seen on a dark page.
 */
export function nightAwareBox(ground: Color, ink: Color) {
  const background = toCssColor(ground ?? '')
  const color = toCssColor(ink ?? '')
  const box = rgbPartsOf(background)
  const text = rgbPartsOf(color)
  // The page can be seen through a transparent box, so both colours adapt to the night.
  if (!background || background === 'transparent' || box[3] < 1)
    return { background: nightAwareGround(ground), color: nightAwareInk(ink) }
  if (luminanceOf(box) < 0.1 && luminanceOf(text) > 0.2)
    return { background: dayNightColor(box, text), color: dayNightColor(text, box) }
  return { background, color }
}

/**
 * Returns the colours of a card that contains the app's own text. `ground` is the background that the retailer has
 * chosen.
 */
export const nightAwareCard = (ground?: string) =>
  ground ? { background: nightAwareGround(ground), color: nightAwareInk(readableInkOn(ground)) } : {}
