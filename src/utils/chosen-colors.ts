import { inkColor, plainColor, themeColor } from './theme'

/**
 * The retailer's designers choose colours for the day. By night the same can be read, whatever they are:
 * - Every ground is dark.
 * - A text that was darker than its ground is as much lighter.
 * - A box with a text in it keeps their two colours.
 * On a picture, and so within `.cms-ground`, all stays as by day.
 */
export type Color = string | number | null | undefined

/** Red, green and blue up to 255, and how much covers what lies beneath. */
export function partsOf(color: string) {
  const hex = /^#([\da-f]{3,8})$/i.exec(color)?.[1]
  if (!hex) return /^rgba?\(/.test(color) ? Array.from(color.matchAll(/[\d.]+/g), ([part]) => Number(part)) : []
  const pairs = hex.length < 5 ? Array.from(hex, (digit) => digit + digit) : hex.match(/../g)!
  return pairs.map((pair, at) => Number.parseInt(pair, 16) / (at === 3 ? 255 : 1))
}

const shares = [0.2126, 0.7152, 0.0722]
/** As contrasts are reckoned: from 0.05 to 1.05. */
export const lightOf = (parts: number[]) =>
  shares.reduce((sum, share, at) => sum + share * (parts[at] / 255) ** 2.2, 0.05)
/** The light that is as far from the night's page as this colour is from a white one. */
const wantedOf = (parts: number[]) => Math.min((1.05 * lightOf([51, 51, 51])) / lightOf(parts), 1)
const scaled = (parts: number[], factor: number) => parts.map((part) => part * factor)

/** One colour by day, another by night: both are told by one text, as what lies on a picture has its day there. */
export function changing(day: number[], night: number[]) {
  const parts = [0, 1, 2].map((at) => `calc(${day[at]} + ${Math.round(night[at] - day[at])} * var(--night))`)
  return `rgb(${parts.join(' ')} / ${day[3] ?? 1})`
}

/** What a page, a bar or a block stands on, also a gradient. */
export function chosenGround(color: Color): string {
  const grey = themeColor(color ?? '')
  if (/^var\(--cf5?\)$/.test(grey)) return grey
  return plainColor(color ?? '').replace(/#[\da-f]+\b|rgba?\([^()]+\)/gi, (one) => {
    const parts = partsOf(one)
    return changing(parts, scaled(parts, 0.14))
  })
}

/** Pages and lines have these, which are dark at night. As a text they stand on something coloured, and stay light. */
const paleGrey = /^var\(--c(f5?|[ce]|d9)\)$/

/** A text, an icon or a mark. */
export function chosenInk(color: Color): string {
  const ink = inkColor(color ?? '')
  if (paleGrey.test(ink)) return plainColor(ink)
  const parts = partsOf(ink)
  const wanted = wantedOf(parts)
  let night = parts
  for (let white = 0.05; lightOf(night) < wanted; white += 0.05)
    night = parts.map((part) => part + (255 - part) * white)
  return night === parts ? ink : changing(parts, night)
}

/**
 * Our own words on a colour of the retailer's: white ones, unless it is lighter than this. Through a see-through one they
 * are read as on what lies beneath.
 */
export function wordsOn(ground: Color, lightest = 0.5): string {
  const parts = partsOf(/#[\da-f]+\b|rgba?\([^()]+\)/i.exec(plainColor(ground ?? ''))?.[0] ?? '')
  if (!parts.length || parts[3] < 0.5) return ''
  return lightOf(parts) > lightest ? '#262626' : '#fff'
}

/** A line. Pale ones are made for a white page, and stay as faint. */
export function chosenLine(color: Color): string {
  const parts = partsOf(plainColor(color ?? ''))
  const fading = (wantedOf(parts) - 0.05) / (lightOf(parts) - 0.05)
  return fading < 1 ? changing(parts, scaled(parts, fading ** (1 / 2.2))) : chosenInk(color)
}
