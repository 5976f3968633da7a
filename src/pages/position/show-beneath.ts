import { router, type Page } from '@/kit/pages'

/** The page under this one shows what has changed before it is seen again. */
export function showBeneath(page: Page) {
  router.pages[router.pages.indexOf(page) - 1]?.exposed.value?.show?.()
}
