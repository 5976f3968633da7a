import { onBackPress, router as pageStack, type PageName } from '@/kit/pages'

/**
 * Makes "back" lead from this page to the page `name`, such as from the list of orders to the tab "我的". Pages between
 * the two are closed. Calls of `router.back()` still lead to the page beneath.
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
