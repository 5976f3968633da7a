import type { Page } from '@playwright/test'
import { expect, test, type Sandbox } from '../shopper'

async function enter(page: Page, sandbox: Sandbox, liveId: number) {
  await page.goto('/#/about-us')
  await page.waitForFunction(() => (window as any).$utils?.router.pages.length)
  await sandbox.logIn(page)
  await page.goto(`/#/livestream?liveId=${liveId}`)
  const room = page.locator('[data-page=Livestream]')
  await room.getByLabel(/^点赞 [1-9]/).waitFor()
  return room
}

test('two viewers talk, their hearts add up, and each counts only while they watch', async ({
  page,
  browser,
  sandbox,
  request,
}) => {
  const other = await browser.newPage()
  const [mine, theirs] = [await enter(page, sandbox, 8001), await enter(other, sandbox, 8001)]
  const watchers = async () =>
    /果园现场直播.*?真实观众">(\d+)</s.exec(await (await request.get('/sandbox/')).text())?.[1]
  await expect.poll(watchers).toBe('2')

  await mine.getByRole('button', { name: '说点什么吧~' }).tap()
  await mine.getByPlaceholder('说点什么...').fill('这个草莓<b>甜</b>吗')
  await mine.getByRole('button', { name: '发送' }).tap()
  for (const room of [theirs, mine]) await expect(room.getByText('这个草莓<b>甜</b>吗')).toHaveCount(1)
  await expect(mine.getByPlaceholder('说点什么...')).toBeHidden()

  const likes = async (room = mine) =>
    Number((await room.getByLabel(/^点赞/).getAttribute('aria-label'))?.replace('点赞', ''))
  const before = await likes()
  for (let tap = 0; tap < 5; tap++) {
    await mine.getByLabel(/^点赞/).tap()
    await page.waitForTimeout(110) // two taps at once are one
  }
  expect(await likes()).toBe(before + 5)
  await expect.poll(() => likes(theirs)).toBe(before + 5)

  await mine.getByRole('button', { name: /^直播商品/ }).tap()
  await page.getByRole('dialog', { name: '直播商品' }).getByRole('button', { name: /¥/ }).first().tap()
  await expect(page.locator('[data-page=ProductDetail]')).toBeVisible()
  await expect.poll(watchers).toBe('1')
  await page.goBack()
  await expect.poll(watchers).toBe('2')
  await other.close()
  await expect.poll(watchers).toBe('1')
})

test('a guest learns of the host’s pause and return, too', async ({ page, request }) => {
  const press = (action: string) => request.post(`/sandbox/lives/8002/${encodeURIComponent(action)}`)
  await page.goto('/#/livestream?liveId=8002')
  const room = page.locator('[data-page=Livestream]')
  await expect(room.getByRole('heading', { name: /店/ })).toBeVisible()
  await press('暂停')
  await expect(room.getByText('主播暂时离开啦')).toBeVisible({ timeout: 30_000 })
  await press('继续')
  await expect(room.getByText('主播暂时离开啦')).toBeHidden()
  await room.getByRole('button', { name: '说点什么吧~' }).tap()
  await expect(page.locator('[data-page=UserLogin]')).toBeVisible()
})
