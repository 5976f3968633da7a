/*
 * Sends a request from within an open page and checks what the shopper sees of a refusal, which
 * depends on its code: nothing, a message, or a message after which the page closes.
 */
import type { Page } from '@playwright/test'
import { expect, pagesOf, test } from './shopper'

const path = '/hermes-web/frontapi/seckill/time/list'
/**
 * The rejection is caught here because only the app's general handling is of interest. With
 * `void`, `evaluate` returns without waiting for the response.
 */
const ask = (page: Page) =>
  page.evaluate((path) => void (window as any).$utils.minRequest.get(path).catch(() => {}), path)

test('what the back end refuses is told, unless the page tells it', async ({ page, sandbox }) => {
  await page.goto('/#/about-us')
  await page.locator('[data-page=AboutUs]').waitFor()
  await sandbox.answer({ path, reply: { code: '599', message: '库存不足' } })
  await sandbox.answer({ path, reply: { code: '1', message: '活动太火爆' } })
  await ask(page)
  // Until the request has been made, a missing message would prove nothing.
  await expect.poll(async () => (await sandbox.requests(path)).length).toBe(1)
  await expect(page.getByText('库存不足')).toHaveCount(0)
  await ask(page)
  await expect(page.getByText('活动太火爆')).toBeVisible()
  expect(await pagesOf(page)).toEqual(['Index', 'AboutUs'])
})

test('a page that has nothing to show any more says so and closes', async ({ page, sandbox }) => {
  await page.goto('/#/about-us')
  await page.locator('[data-page=AboutUs]').waitFor()
  await sandbox.answer({ path, reply: { code: '050483', message: '活动已结束' } })
  await ask(page)
  await expect(page.getByText('活动已结束')).toBeVisible()
  expect(await pagesOf(page)).toEqual(['Index', 'AboutUs'])
  await expect(page.locator('[data-page=Index]')).toBeVisible()
  expect(await pagesOf(page)).toEqual(['Index'])
})
