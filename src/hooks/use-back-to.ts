import { onBackPress, router as pageStack, type PageName } from '@/kit/pages'

/** Back leads from this page to the named one, whatever lies between them. */
export function useBackTo(name: PageName): void {
  onBackPress(() => {
    const between = pageStack.pages.slice(0, -1)
    const place = between.findLastIndex(({ record }) => record.name === name)
    if (place >= 0) return pageStack.closeBeneath((page) => between.indexOf(page) > place)
    void pageStack.replace(name)
    return false
  })
}
