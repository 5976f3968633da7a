import { systemInfo } from '@/kit/system'
import { settings } from './settings'

/** The shop's theme draws groups of rows as cards. */
export const hasCards = settings.css['--card-style'] === 'card'

const reference = /^var\(([\w-]+)\)$/

/** These greys have a day and a night value. A name's last one is its day value. */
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

/** "var(--primary-c)" gives the token's value; everything else stays what it is. Colours go through `themeColor`. */
export function cssVar(value: string): string
export function cssVar<T>(value: T): T
export function cssVar(value: unknown) {
  const name = typeof value === 'string' && reference.exec(value)?.[1]
  return name ? settings.css[name] : value
}

/** Token names become their values, also within a gradient; greys are as by day. */
export const plainColor = (color: string | number): string =>
  String(color).replace(/\$(--[\w-]+)|var\((--[\w-]+)\)/g, (whole, token, variable) => {
    const value = settings.css[token ?? variable] ?? dayValues[variable]
    return value === undefined ? whole : plainColor(value)
  })

/** A colour as it is bound to a style: token names become their values, and the greys follow night mode. */
export function themeColor(color: string | number = ''): string {
  const text = plainColor(color)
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

/** The same for texts and icons: the shop's bright colours are hard to read in small ones. */
export function inkColor(color: string | number = ''): string {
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

/** The same for what lies under white text, also for the colours of a gradient. Dark greys stay as dark as by day. */
export const groundColor = (color: string | number = ''): string =>
  themeColor(color)
    .replace(/^var\(--c(?:0|26|6)\)$/, plainColor(color))
    .replace('var(--c9)', '#6c6c6c')
    .replace(/#[\da-f]{3,6}\b/gi, (part) => {
      const ground = grounds[part.toLowerCase()]
      return ground ? `var(${ground})` : part
    })

/** A length as it is bound to a style. A bare number is rpx; a length with a unit and words such as "auto" stay. */
export function addUnit(value: string | number | null = ''): string {
  const text = String(value ?? '').trim()
  if (/^-?(\d+\.?\d*|\.\d+)$/.test(text)) return `calc(${text} * var(--rpx))`
  return text.replace(/(-?\d*\.?\d+)rpx\b/g, 'calc($1 * var(--rpx))')
}

/**
 * A style as one text, for what is bound hundreds of times: it is compared and set in one step. A value is one
 * property's alone, whoever has written it: one that could end it and begin another is left out.
 */
export const styleText = (properties: Record<string, string | false | undefined>): string =>
  Object.entries(properties)
    .filter(([, value]) => value && !value.includes(';'))
    .map(([name, value]) => `${name}:${value}`)
    .join(';')

export const rpxToPx = (rpx: number): number => (rpx * systemInfo.windowWidth) / 750
