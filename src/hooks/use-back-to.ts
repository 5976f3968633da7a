import { onBackPress, router as pageStack, type PageName } from '@/kit/pages'

/**
 * Makes the shopper's step back from this page lead to the named page, such as from the list of orders to the mine tab.
 * Pages between the two are closed. If the named page isn't open, it replaces this page. Calls of `router.back()` still
 * lead to the page beneath.
 *
 *   useBackTo('Mine')
 */
export function useBackTo(name: PageName): void {
  onBackPress(() => {
    const beneath = pageStack.pages.slice(0, -1)
    const index = beneath.findLastIndex(({ record }) => record.name === name)
    if (index >= 0) return pageStack.closeBeneath((page) => beneath.indexOf(page) > index)
    void pageStack.replace(name)
    return false
  })
}
