import { systemInfo } from '@/kit/system'

/** Scroll position in px at which the header has shrunk completely. */
export const fullyShrunkScrollTop = 102

/**
 * Returns the height of the full header without the status bar, in px. A header of style 3 has one row, and headers of
 * other styles have two.
 */
export const headerHeight = (style: number) => (style === 3 ? 46 : 86)

/**
 * Returns the layout of the home page's header while the page is scrolled by `scrollTop`, in px: `height` of the
 * header, position and `width` of the search box, and `opacity` of the parts that fade out.
 */
export function headerShape(style: number, scrollTop: number) {
  const { statusBarHeight, windowWidth } = systemInfo
  const height = statusBarHeight + headerHeight(style)
  if (style === 3) return { height, top: statusBarHeight, left: 40, width: windowWidth - 108, opacity: 1 }
  const left = 12 + Math.min(scrollTop, 28)
  const rise = scrollTop > 40 ? Math.min(scrollTop / 3, 34) : 0
  return {
    height: height - rise,
    top: statusBarHeight + 34 - rise,
    left,
    width: windowWidth - 24 - Math.min(3 * scrollTop, 44 + left),
    opacity: 1 - Math.min(scrollTop, 46) / 46,
  }
}
