import { router, type Page } from '@/kit/pages'

/** Refreshes the page below `page`, so that it already shows the new shopping area when it becomes visible. */
export function showBeneath(page: Page) {
  router.pages[router.pages.indexOf(page) - 1]?.exposed.value?.show?.()
}
