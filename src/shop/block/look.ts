import type { CSSProperties } from 'vue'
import { chosenGround, chosenInk, wordsOn } from '@/utils/chosen-colors'
import { imageUrl } from '@/utils/image-url'
import { addUnit, cssVar, plainColor } from '@/utils/theme'
import type { Margins } from './settings'
import './ground.css'

type Setting = string | number | null | undefined

/** A length that the retailer has set: rpx, or a theme token. Bind it as one style property. */
export const blockSize = (value: Setting): string => addUnit(cssVar(value ?? ''))

/** The space that most blocks keep above, below and beside them. Spread it into a bound style. */
export const blockMargins = ({ marginTop, marginBottom, pageMargin }: Margins) => ({
  marginTop: blockSize(marginTop),
  marginBottom: blockSize(marginBottom),
  marginInline: blockSize(pageMargin),
})

/** What a page or a block stands on, and the ink of our own words there: `<div v-bind="blockGround({ color, picture })">`. */
export function blockGround({
  color,
  picture,
  width,
  isUnderWhite,
}: {
  color?: Setting
  picture?: string | null
  width?: number
  /** White texts can be read before their picture has come, too, or without it. */
  isUnderWhite?: boolean
}): { class: Record<string, boolean>; style: CSSProperties } {
  const source = imageUrl(picture, width)
  if (!source && isUnderWhite) return { class: {}, style: { background: 'var(--red-ground)' } }
  // Dark ones are read well on most colours.
  if (!source) return { class: {}, style: { background: chosenGround(color), color: chosenInk(wordsOn(color, 0.3)) } }
  const backgroundColor = isUnderWhite ? 'var(--red-ground)' : plainColor(color ?? '')
  return { class: { 'cms-ground': true }, style: { backgroundColor, backgroundImage: `url("${source}")` } }
}
