import { changing, chosenGround, chosenInk, lightOf, partsOf, readableInkOn, type Color } from './chosen-colors'
import { plainColor } from './theme'

/* Functions that the app's first screen doesn't need. So they aren't in `chosen-colors.ts`, which is loaded first. */

/**
 * Returns the retailer's colours for a box and the text in it. At night, a dark box and its light text exchange their
 * colours, since the box couldn't be seen on a dark page.
 */
export function chosenBox(ground: Color, ink: Color) {
  const background = plainColor(ground ?? '')
  const color = plainColor(ink ?? '')
  const box = partsOf(background)
  const text = partsOf(color)
  // The page can be seen through a transparent box, so both colours adapt to the night.
  if (!background || background === 'transparent' || box[3] < 1)
    return { background: chosenGround(ground), color: chosenInk(ink) }
  if (lightOf(box) < 0.1 && lightOf(text) > 0.2) return { background: changing(box, text), color: changing(text, box) }
  return { background, color }
}

/**
 * Returns the colours of a card that contains the app's own text. `ground` is the background that the retailer has
 * chosen.
 */
export const chosenCard = (ground?: string) =>
  ground ? { background: chosenGround(ground), color: chosenInk(readableInkOn(ground)) } : {}
