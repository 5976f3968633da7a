import { changing, chosenGround, chosenInk, lightOf, partsOf, wordsOn, type Color } from './chosen-colors'
import { plainColor } from './theme'

/* Separated from `chosen-colors.ts`, since the app's first screen doesn't need these functions. */

/**
 * Returns the retailer's colours for a box and the text in it. A dark box couldn't be seen on a dark page, so at night
 * the box and its text exchange their colours.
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
  ground ? { background: chosenGround(ground), color: chosenInk(wordsOn(ground)) } : {}
