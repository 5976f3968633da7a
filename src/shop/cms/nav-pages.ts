import type { CmsLink } from '@/api/cms'

/** A small picture with its name that leads somewhere. */
export interface NavEntry {
  name?: string
  imgSrc?: string
  img?: string
  link?: CmsLink
}

export interface NavPage {
  entries: NavEntry[]
  /** How many entries stand side by side. */
  columns: number
}

const hasPicture = ({ img, imgSrc }: NavEntry) => !!(img || imgSrc)

/**
 * The retailer's editor fills every page up with blank entries. A strip that is scrolled sideways ends with the last
 * column that has a picture.
 */
export function cutStrip(list: NavEntry[][], column: number): NavPage[] {
  const last = list.findLastIndex((page) => page.some(hasPicture))
  return list.slice(0, last + 1).map((page, index) => {
    const columns =
      index < last ? column : Math.max(...page.map((entry, place) => (hasPicture(entry) ? (place % column) + 1 : 0)))
    return { entries: page.filter((_, place) => place % column < columns), columns }
  })
}
