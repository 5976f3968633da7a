import type { CmsLink } from '@/api/cms'

/** Entry of a navigation block: a small picture with a name and a link. */
export interface NavEntry {
  name?: string
  imgSrc?: string
  img?: string
  link?: CmsLink
}

export interface NavPage {
  entries: NavEntry[]
  /** Number of entries side by side. */
  columns: number
}

const hasPicture = ({ img, imgSrc }: NavEntry) => !!(img || imgSrc)

/**
 * Removes the empty columns at the end of a strip that scrolls sideways, since the retailer's editor fills each page
 * with empty entries.
 */
export function removeEmptyColumns(list: NavEntry[][], column: number): NavPage[] {
  const last = list.findLastIndex((page) => page.some(hasPicture))
  return list.slice(0, last + 1).map((page, index) => {
    const columns =
      index < last
        ? column
        : Math.max(...page.map((entry, entryIndex) => (hasPicture(entry) ? (entryIndex % column) + 1 : 0)))
    return { entries: page.filter((_, entryIndex) => entryIndex % column < columns), columns }
  })
}
