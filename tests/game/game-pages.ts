import type { Page } from '@playwright/test'
import type { PageName } from '@/kit/pages'
import { openHome, openPage, type Sandbox } from '../shopper'

/** The part of the app that draws the page on top with this name. */
export const pageNamed = (page: Page, name: string) => page.locator(`[data-page=${name}]`).last()

export async function openGame(page: Page, name: PageName, params: object = {}) {
  await page.waitForFunction(() => '$utils' in window)
  await openPage(page, name, params)
  return pageNamed(page, name)
}

/** One who has played for days, with eggs and a tree: nobody else's story logs in as this member. */
export const farmer = '13900000000'

/** A new member comes from the home page. */
export async function startGame(page: Page, sandbox: Sandbox, name: PageName) {
  await openHome(page)
  await sandbox.logIn(page)
  return openGame(page, name)
}
