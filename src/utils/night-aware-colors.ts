// The retailer's designers choose colours for the day. The functions below adapt them, so that everything can also be
// read at night:
// - Backgrounds become dark.
// - Text that was darker than its background becomes lighter, with the same contrast.
// - A box with text in it keeps its two colours. If the box is dark, they are exchanged.
// - On pictures, and so within `.cms-ground`, all colours stay as by day.
import { toTextColor, toCssColor, themeColor } from './theme'

export type Color = string | number | null | undefined

/** Returns the red, green and blue of a colour, from 0 to 255. A fourth number is the opacity, from 0 to 1. */
export function rgbPartsOf(color: string) {
  const hex = /^#([\da-f]{3,8})$/i.exec(color)?.[1]
  if (!hex) return /^rgba?\(/.test(color) ? Array.from(color.matchAll(/[\d.]+/g), ([part]) => Number(part)) : []
  const pairs = hex.length < 5 ? Array.from(hex, (digit) => digit + digit) : hex.match(/../g)!
  return pairs.map((pair, index) => Number.parseInt(pair, 16) / (index === 3 ? 255 : 1))
}

const shares = [0.2126, 0.7152, 0.0722]
/** Returns the brightness of a colour, from 0.05 to 1.05, as it is used for calculating contrasts. */
export const luminanceOf = (parts: number[]) =>
  shares.reduce((sum, share, index) => sum + share * (parts[index] / 255) ** 2.2, 0.05)
/**
 * Returns the brightness that a colour needs at night. It then has the same contrast to the dark page as by day to a
 * white one.
 */
const nightLuminanceFor = (parts: number[]) => Math.min((1.05 * luminanceOf([51, 51, 51])) / luminanceOf(parts), 1)
const scaled = (parts: number[], factor: number) => parts.map((part) => part * factor)

/**
 * Returns a colour that changes at night. The variable `--night` switches between the two values. It is 0 on pictures,
 * where the day's colour stays.
 */
export function dayNightColor(day: number[], night: number[]) {
  const parts = [0, 1, 2].map(
    (index) => `calc(${day[index]} + ${Math.round(night[index] - day[index])} * var(--night))`,
  )
  return `rgb(${parts.join(' ')} / ${day[3] ?? 1})`
}

/** Returns a background for a page, a bar or a block, which becomes dark at night. It may be a gradient. */
export function nightAwareGround(color: Color): string {
  const grey = themeColor(color ?? '')
  if (/^var\(--cf5?\)$/.test(grey)) return grey
  return toCssColor(color ?? '').replace(/#[\da-f]+\b|rgba?\([^()]+\)/gi, (one) => {
    const parts = rgbPartsOf(one)
    return dayNightColor(parts, scaled(parts, 0.14))
  })
}

/**
 * Pale greys of the design. As colours of pages and lines, they become dark at night. Text in a pale grey stands on a
 * coloured background, so it has to stay light.
 */
const paleGrey = /^var\(--c(f5?|[ce]|d9)\)$/

/** Returns a colour for a text, an icon or a mark. At night, a dark colour becomes lighter. */
export function nightAwareInk(color: Color): string {
  const ink = toTextColor(color ?? '')
  if (paleGrey.test(ink)) return toCssColor(ink)
  const parts = rgbPartsOf(ink)
  const wanted = nightLuminanceFor(parts)
  let night = parts
  for (let white = 0.05; luminanceOf(night) < wanted; white += 0.05)
    night = parts.map((part) => part + (255 - part) * white)
  return night === parts ? ink : dayNightColor(parts, night)
}

/**
 * Returns a colour for the app's own text on a background that the retailer has chosen. The text is white, or dark if
 * the background is brighter than `lightest`. The result is empty if the background is transparent: the text then keeps
 * its usual colour.
 */
export function readableInkOn(ground: Color, lightest = 0.5): string {
  const parts = rgbPartsOf(/#[\da-f]+\b|rgba?\([^()]+\)/i.exec(toCssColor(ground ?? ''))?.[0] ?? '')
  if (!parts.length || parts[3] < 0.5) return ''
  return luminanceOf(parts) > lightest ? '#262626' : '#fff'
}

/** Returns a colour for a line. A pale line is meant for a white page, and is just as faint at night. */
export function nightAwareLine(color: Color): string {
  const parts = rgbPartsOf(toCssColor(color ?? ''))
  const fading = (nightLuminanceFor(parts) - 0.05) / (luminanceOf(parts) - 0.05)
  return fading < 1 ? dayNightColor(parts, scaled(parts, fading ** (1 / 2.2))) : nightAwareInk(color)
}
