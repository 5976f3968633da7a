import type { Page } from '@playwright/test'
import type { PageName } from '@/kit/pages'
import { openPage, pageNamed, type Sandbox } from '../shopper'

export async function openGame(page: Page, name: PageName, params: object = {}) {
  await page.waitForFunction(() => window.$utils?.router.pages.length)
  await openPage(page, name, params)
  return pageNamed(page, name)
}

/** One who has played for days, with eggs and a tree: nobody else's story logs in as this member. */
export const farmer = '13900000000'

const addresses = {
  Chicken: '/#/chicken/game',
  OrchardGame: '/#/orchard/game',
  zhuanpan: '/#/pages/chicken/zhuanpan',
  gonggao: '/#/chicken/gonggao',
}

/** A new member, or the one with this number, comes by a link. */
export async function startGame(page: Page, sandbox: Sandbox, name: keyof typeof addresses, mobile?: string) {
  await sandbox.logIn(page, { mobile })
  await page.goto(addresses[name])
  return pageNamed(page, name)
}
