import { systemInfo } from '@/kit/system'
import { settings } from './settings'

/** Whether the shop's theme draws groups of rows as cards. */
export const usesCardStyle = settings.css['--card-style'] === 'card'

const reference = /^var\(([\w-]+)\)$/

/**
 * Variables of the greys that change at night, by the colours that they replace. If several colours share a variable,
 * `toCssColor` turns the variable back into the last of them. A variable's own value by day may differ: `--c9` is
 * darker than #999, so that texts are readable.
 */
const greys: Record<string, string> = {
  '#ffffff': '--cf',
  '#fff': '--cf',
  '#f5f5f5': '--cf5',
  '#262626': '--c26',
  '#666': '--c6',
  '#666666': '--c6',
  '#909399': '--c9',
  '#999': '--c9',
  '#999999': '--c9',
  '#ccc': '--cc',
  '#cccccc': '--cc',
  '#eee': '--ce',
  '#eeeeee': '--ce',
  '#d9d9d9': '--cd9',
  '#000': '--c0',
  '#000000': '--c0',
}

const dayValues = Object.fromEntries(Object.entries(greys).map(([value, name]) => [name, value]))

/**
 * Returns the value of a design setting that is written as "var(--primary-c)". Everything else is returned as it is.
 * For colours, use `themeColor`.
 */
export function cssVar(value: string): string
export function cssVar<T>(value: T): T
export function cssVar(value: unknown) {
  const name = typeof value === 'string' && reference.exec(value)?.[1]
  return name ? settings.css[name] : value
}

/**
 * Replaces the names of design settings with their values, even within a gradient. Variables of greys, such as
 * `var(--c6)`, become fixed colours that stay the same at night.
 */
export const toCssColor = (color: string | number): string =>
  String(color).replace(/\$(--[\w-]+)|var\((--[\w-]+)\)/g, (whole, token, variable) => {
    const value = settings.css[token ?? variable] ?? dayValues[variable]
    return value === undefined ? whole : toCssColor(value)
  })

/**
 * Returns a colour that can be used in a style. Names of design settings are replaced with their values, and greys
 * follow night mode.
 */
export function themeColor(color: string | number = ''): string {
  const text = toCssColor(color)
  const grey = greys[text.toLowerCase()]
  return grey ? `var(${grey})` : text
}

const inks: Record<string, string> = {
  '#f00': '--red',
  '#ff0000': '--red',
  '#f02020': '--red',
  '#e00000': '--red',
  '#e76a60': '--red',
  '#fa5051': '--red',
  '#d98e0f': '--amber',
  '#04b854': '--green',
  '#ff774d': '--orange',
  '#ff7f4e': '--orange',
  '#fe702c': '--orange',
}

/**
 * Returns a colour for texts and icons. The shop's bright colours are replaced, since small texts in them would be hard
 * to read.
 */
export function toTextColor(color: string | number = ''): string {
  const shown = themeColor(color)
  const ink = inks[shown.toLowerCase()]
  return ink ? `var(${ink})` : shown
}

const grounds: Record<string, string> = {
  '#f00': '--red-ground',
  '#ff0000': '--red-ground',
  '#f02020': '--red-ground',
  '#fa5051': '--red-ground',
  '#ff3b4a': '--red-ground',
  '#ff774d': '--hot-ground',
  '#ff7f4e': '--hot-ground',
  '#fe702c': '--hot-ground',
  '#04b854': '--green-ground',
}

/**
 * Returns a colour or gradient for a background with white text on it. The shop's bright colours are replaced, since
 * the text would be hard to read. Dark greys stay dark at night.
 */
export const toBackground = (color: string | number = ''): string =>
  themeColor(color)
    .replace(/^var\(--c(?:0|26|6)\)$/, toCssColor(color))
    .replace('var(--c9)', '#6c6c6c')
    .replace(/#[\da-f]{3,6}\b/gi, (part) => {
      const ground = grounds[part.toLowerCase()]
      return ground ? `var(${ground})` : part
    })

/**
 * Returns a length that can be used in a style. A number without a unit is in rpx. Lengths with a unit, and words such
 * as "auto", stay as they are.
 */
export function addUnit(value: string | number | null = ''): string {
  const text = String(value ?? '').trim()
  if (/^-?(\d+\.?\d*|\.\d+)$/.test(text)) return `calc(${text} * var(--rpx))`
  return text.replace(/(-?\d*\.?\d+)rpx\b/g, 'calc($1 * var(--rpx))')
}

/**
 * Returns several styles as one text. For elements that are drawn hundreds of times, this is faster than an object. A
 * value with ";" in it is left out, since it could add further styles.
 */
export const styleText = (properties: Record<string, string | false | undefined>): string =>
  Object.entries(properties)
    .filter(([, value]) => value && !value.includes(';'))
    .map(([name, value]) => `${name}:${value}`)
    .join(';')

export const rpxToPx = (rpx: number): number => (rpx * systemInfo.windowWidth) / 750
