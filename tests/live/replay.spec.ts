import { expect, pageNamed, test } from '../shopper'

test('who looks at the goods of a replay finds its part and second again', async ({ page }) => {
  await page.goto('/#/live/back?liveId=8021')
  const replay = pageNamed(page, 'LiveBack')
  const film = replay.locator('video')
  const seconds = () => film.evaluate(({ currentTime }: HTMLVideoElement) => currentTime)
  await replay.getByRole('button', { name: '第2场' }).tap()
  await replay.getByRole('button', { name: '播放' }).tap()
  await expect.poll(seconds).toBeGreaterThan(1)

  await replay.getByRole('button', { name: /^直播商品/ }).tap()
  await page.getByRole('dialog', { name: '直播商品' }).getByRole('button', { name: '山野集 厄瓜多尔白虾' }).tap()
  await expect(pageNamed(page, 'ProductDetail')).toBeVisible()
  await expect.poll(() => film.evaluate(({ paused }: HTMLVideoElement) => paused)).toBe(true)
  const left = await seconds()
  const asked = page.waitForResponse(/live\/replay\/get/)
  await page.goBack()
  await asked
  await expect(replay.getByRole('button', { name: '第2场' })).toHaveAttribute('aria-pressed', 'true')
  expect(await seconds()).toBe(left)
})
