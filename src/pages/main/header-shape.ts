import { systemInfo } from '@/kit/system'

/** Scrolled this far, the header has its smallest shape. */
export const fullyShrunk = 102

/** The header's height without the status bar; style 3 has a single row. */
export const headerHeight = (style: number) => (style === 3 ? 46 : 86)

/** Where the parts of the home header are, in px, while the page is scrolled by `scrollTop`. */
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
