import { inkColor, plainColor, themeColor } from './theme'

/**
 * The retailer's designers choose colours for the day. By night the same can be read, whatever they are:
 * - Every ground is dark.
 * - A text that was darker than its ground is as much lighter.
 * - A box with a text in it keeps their two colours.
 * On a picture, and so within `.cms-ground`, all stays as by day.
 */
type Color = string | number | null | undefined

/** Red, green and blue up to 255, and how much covers what lies beneath. */
function partsOf(color: string) {
  const hex = /^#([\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i.exec(color)?.[1]
  if (!hex) return /^rgba?\(/.test(color) ? Array.from(color.matchAll(/[\d.]+/g), ([part]) => Number(part)) : []
  const pairs = hex.length < 5 ? Array.from(hex, (digit) => digit + digit) : hex.match(/../g)!
  return pairs.map((pair, at) => Number.parseInt(pair, 16) / (at === 3 ? 255 : 1))
}

const shares = [0.2126, 0.7152, 0.0722]
/** As contrasts are reckoned: from 0.05 to 1.05. */
const lightOf = (parts: number[]) => shares.reduce((sum, share, at) => sum + share * (parts[at] / 255) ** 2.2, 0.05)
const darkGround = lightOf([51, 51, 51])
const scaled = (parts: number[], factor: number) => parts.map((part) => part * factor)

/** One colour by day, another by night: both are told by one text, as what lies on a picture has its day there. */
function changing(day: number[], night: number[]) {
  const parts = [0, 1, 2].map((at) => `calc(${day[at]} + ${Math.round(night[at] - day[at])} * var(--night))`)
  return `rgb(${parts.join(' ')} / ${day[3] ?? 1})`
}

const lightGrey = /^var\(--c(f|f5|e|d9|c)\)$/

/** What a page, a bar or a block stands on, also a gradient. */
export function chosenGround(color: Color): string {
  const grey = themeColor(color ?? '')
  if (lightGrey.test(grey)) return grey
  return plainColor(color ?? '').replace(/#[\da-f]+\b|rgba?\([^()]+\)/gi, (one) => {
    const parts = partsOf(one)
    return changing(parts, scaled(parts, 0.14))
  })
}

/** A text, an icon or a mark. */
export function chosenInk(color: Color): string {
  const ink = inkColor(color ?? '')
  if (ink === 'var(--cf)') return '#fff' // it always stands on something coloured
  const parts = partsOf(ink)
  const wanted = Math.min((1.05 * darkGround) / lightOf(parts), 1)
  let night = parts
  for (let white = 0.05; lightOf(night) < wanted; white += 0.05)
    night = parts.map((part) => part + (255 - part) * white)
  return night === parts ? ink : changing(parts, night)
}

/** A line. Pale ones are made for a white page, and stay as faint. */
export function chosenLine(color: Color): string {
  const parts = partsOf(plainColor(color ?? ''))
  return lightOf(parts) > 0.6 ? changing(parts, scaled(parts, 0.3)) : chosenInk(color)
}

/** A box and the text in it. A dark box would be lost on a dark page: there the two change their colours. */
export function chosenBox(ground: Color, ink: Color) {
  const background = plainColor(ground ?? '')
  const color = plainColor(ink ?? '')
  const box = partsOf(background)
  const text = partsOf(color)
  if (!background || background === 'transparent' || box[3] < 0.5) return { background, color: chosenInk(ink) }
  if (lightOf(box) < 0.1 && lightOf(text) > 0.3) return { background: changing(box, text), color: changing(text, box) }
  return { background, color }
}
