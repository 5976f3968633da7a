import { changing, chosenGround, chosenInk, lightOf, partsOf, wordsOn, type Color } from './chosen-colors'
import { plainColor } from './theme'

/* What no first screen needs of `chosen-colors.ts`. */

/** A box and the text in it. A dark box would be lost on a dark page: there the two change their colours. */
export function chosenBox(ground: Color, ink: Color) {
  const background = plainColor(ground ?? '')
  const color = plainColor(ink ?? '')
  const box = partsOf(background)
  const text = partsOf(color)
  // Through a see-through one the page is seen.
  if (!background || background === 'transparent' || box[3] < 1)
    return { background: chosenGround(ground), color: chosenInk(ink) }
  if (lightOf(box) < 0.1 && lightOf(text) > 0.2) return { background: changing(box, text), color: changing(text, box) }
  return { background, color }
}

/** What stands on the page in a colour of the retailer's, with our own words in it. */
export const chosenCard = (ground?: string) =>
  ground ? { background: chosenGround(ground), color: chosenInk(wordsOn(ground)) } : {}
