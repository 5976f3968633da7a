import type { Page } from '@playwright/test'
import { expect, openApp, openPage, test } from '../shopper'

const reward = '/membra-web/frontapi/game/reward/add'

/**
 * Opens the marketing page as the orchard game does, and stops the page's clock. Time then passes only in the story's
 * steps.
 */
async function startVisit(page: Page, seconds: number) {
  await page.clock.pauseAt(Date.now() + 60_000)
  await page.evaluate((resetTime) => {
    const params = { type: 2, pageId: 201, resetTime, fromKey: 'waterGameConfig' }
    void window.$utils.router.push({ name: 'ExampleMarketing', params })
  }, seconds)
  await expect(async () => {
    await page.clock.runFor(10)
    expect(await page.locator('.browse-reward').count()).toBe(1)
  }).toPass()
  return page.locator('.browse-reward')
}

test.beforeEach(async ({ page, sandbox }) => {
  await page.clock.install()
  await sandbox.logIn(page)
  await openApp(page)
})

test('a timed visit for a game counts down from its full time, and earns its reward once', async ({
  page,
  sandbox,
}) => {
  // Replaces the sandbox's own response. By the sandbox's clock, the visit is too short, so the sandbox would refuse
  // the reward.
  await sandbox.planResponse({ path: reward, reply: { code: '0' } })
  const badge = await startVisit(page, 5)
  await expect(badge).toHaveText('5s')
  await page.clock.runFor(3000)
  await expect(badge).toHaveText('2s')
  expect(await sandbox.requests(reward)).toEqual([])

  await page.clock.runFor(1000)
  await expect(page.getByText('已获得奖励')).toBeAttached()
  await expect(badge).toHaveCount(0)
  await page.clock.runFor(5000)
  expect((await sandbox.requests(reward)).map(({ body }) => body.type)).toEqual([2])
})

test('leaving a timed visit early earns no reward, even after a return', async ({ page, sandbox }) => {
  const badge = await startVisit(page, 30)
  await page.clock.resume()
  await openPage(page, 'ExampleBackCart')
  await expect(page.getByText('您的购物车还没有商品')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('距年货大集结束')).toBeVisible()
  await expect(badge).toHaveCount(0)
  await page.clock.runFor(30_000)
  expect(await sandbox.requests(reward)).toEqual([])
})
