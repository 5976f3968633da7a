import { imageUrl } from '@/utils/image-url'
import { addUnit, cssVar, inkColor, themeColor } from '@/utils/theme'
import type { Margins } from './settings'
import './ground.css'

type Setting = string | number | null | undefined

/** A length that the retailer has set: rpx, or a theme token. Bind it as one style property. */
export const blockSize = (value: Setting): string => addUnit(cssVar(value ?? ''))

const ownColor = (value: Setting): string => themeColor(cssVar(value ?? ''))

/**
 * The colour that the retailer has set for a text or a line, also as a theme token. The greys follow night mode, but not
 * white: it always stands on something coloured. For what lies behind texts take `blockGround`.
 */
export function blockColor(value: Setting): string {
  const color = ownColor(value)
  return color === 'var(--cf)' ? '#fff' : color
}

/** The same for texts alone: the shop's bright colours can be read at night too. */
export function blockInk(value: Setting): string {
  const color = blockColor(value)
  return color === '#fff' ? color : inkColor(color)
}

/** The space that most blocks keep above, below and beside them. Spread it into a bound style. */
export const blockMargins = ({ marginTop, marginBottom, pageMargin }: Margins) => ({
  marginTop: blockSize(marginTop),
  marginBottom: blockSize(marginBottom),
  marginInline: blockSize(pageMargin),
})

const lightGrey = /^var\(--c(f|f5|e|d9|c)\)$/

/**
 * What a page or a block stands on: `<div v-bind="blockGround({ color, picture })">`. At night a colour of its own becomes a
 * dark shade. A picture stays, and everything on it keeps its day colours: else white text would stand on pink.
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
  /** White texts can be read before their picture has come, too. */
  isUnderWhite?: boolean
}) {
  const backgroundColor = picture && isUnderWhite ? 'var(--red-ground)' : ownColor(color)
  const source = imageUrl(picture, width)
  const isColoured =
    !source && !!backgroundColor && backgroundColor !== 'transparent' && !lightGrey.test(backgroundColor)
  return {
    class: { 'cms-ground': !!source, 'cms-coloured': isColoured },
    style: {
      backgroundColor,
      backgroundImage: isColoured ? 'var(--shade)' : source && `url("${source}")`,
    },
  }
}
