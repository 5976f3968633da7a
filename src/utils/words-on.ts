import { chosenGround, chosenInk, lightOf, partsOf } from './chosen-colors'
import { plainColor } from './theme'

/** Our own words on a colour of the retailer's: white ones, unless nobody could read them there. */
export function wordsOn(ground: string): string {
  const [first = '#fff'] = plainColor(ground).match(/#[\da-f]+\b|rgba?\([^()]+\)/i) ?? []
  const parts = partsOf(first)
  return lightOf(parts) > 0.5 || parts[3] < 0.5 ? '#262626' : '#fff'
}

/** What stands on the page in a colour of the retailer's, with our own words in it. */
export const chosenCard = (ground?: string) =>
  ground ? { background: chosenGround(ground), color: chosenInk(wordsOn(ground)) } : {}
