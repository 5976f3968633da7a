/*
 * Opens the games for the tests, either on top of a running app or by link after a login, and
 * returns the page to search in.
 */
import type { Page } from '@playwright/test'
import type { PageName } from '@/kit/pages'
import { openPage, pageNamed, type Sandbox } from '../shopper'

export async function openGame(page: Page, name: PageName, params: object = {}) {
  // The router exists only after the app has started, and openPage needs it with a first page in
  // place.
  await page.waitForFunction(() => window.$utils?.router.pages.length)
  await openPage(page, name, params)
  return pageNamed(page, name)
}

const gameUrls = {
  Chicken: '/#/chicken/game',
  OrchardGame: '/#/orchard/game',
  zhuanpan: '/#/pages/chicken/zhuanpan',
  gonggao: '/#/chicken/gonggao',
}

/** Opens a game by its link, as a new member. */
export async function logInAndOpenGame(page: Page, sandbox: Sandbox, name: keyof typeof gameUrls, eggs = 0) {
  await sandbox.logIn(page, { eggs })
  await page.goto(gameUrls[name])
  return pageNamed(page, name)
}
