import type { CSSProperties } from 'vue'
import { nightAwareGround, nightAwareInk, readableInkOn } from '@/utils/night-aware-colors'
import { imageUrl } from '@/utils/image-url'
import { addUnit, cssVar, toCssColor } from '@/utils/theme'
import type { Margins } from './settings'
import './ground.css'

type Setting = string | number | null | undefined

/**
 * Returns the CSS length for a size that the retailer has set: a number of rpx, or a theme variable such as
 * "var(--card-ml)". The result may be any text from the retailer: bind it as a single property or by `styleText`, never
 * within a style text of your own.
 */
export const cssLengthOf = (value: Setting): string => addUnit(cssVar(value ?? ''))

/** Returns the outer margins that the retailer has set for a block. Spread them into `:style`. */
export const blockMargins = ({ marginTop, marginBottom, pageMargin }: Margins) => ({
  marginTop: cssLengthOf(marginTop),
  marginBottom: cssLengthOf(marginBottom),
  marginInline: cssLengthOf(pageMargin),
})

/**
 * Returns class and style for the background of a page or block. For a background without a picture, the style also has
 * a text colour that is readable on it. Use it as `<div v-bind="blockGround({ color, picture })">`.
 */
export function blockGround({
  color,
  picture,
  width,
  isUnderWhite,
}: {
  color?: Setting
  picture?: string | null
  width?: number
  /**
   * Whether the caller shows white text on the background. If so, the background is red while its picture loads, or if
   * it has no picture.
   */
  isUnderWhite?: boolean
}): { class: Record<string, boolean>; style: CSSProperties } {
  const source = imageUrl(picture, width)
  if (!source && isUnderWhite) return { class: {}, style: { background: 'var(--red-ground)' } }
  // Uses white text only on dark colours (lightness up to 0.3), since dark text is readable on most others.
  if (!source)
    return {
      class: {},
      style: { background: nightAwareGround(color), color: nightAwareInk(readableInkOn(color, 0.3)) },
    }
  const backgroundColor = isUnderWhite ? 'var(--red-ground)' : toCssColor(color ?? '')
  return { class: { 'cms-ground': true }, style: { backgroundColor, backgroundImage: `url("${source}")` } }
}
