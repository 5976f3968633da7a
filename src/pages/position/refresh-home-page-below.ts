import { router, type Page } from '@/kit/pages'

/**
 * Refreshes the home page if it is directly below `page`, so that it already shows the current shopping area when it
 * becomes visible.
 */
export function refreshHomePageBelow(page: Page) {
  router.pages[router.pages.indexOf(page) - 1]?.exposed.value?.show?.()
}
