/*
 * Plays replays of lives and buys from them. The first test leaves a playing replay for a product
 * and compares part and second after the return. The second goes from the list of goods to the
 * checkout, for which it needs a member with an address.
 */
import { expect, pageNamed, test } from '../shopper'

test('a replay is at the same part and second after a look at one of its products', async ({ page }) => {
  await page.goto('/#/live/back?liveId=8021')
  const replay = pageNamed(page, 'LiveBack')
  const video = replay.locator('video')
  const playedSeconds = () => video.evaluate(({ currentTime }: HTMLVideoElement) => currentTime)
  await replay.getByRole('button', { name: '第2场' }).tap()
  await replay.getByRole('button', { name: '播放' }).tap()
  await expect.poll(playedSeconds).toBeGreaterThan(1)

  await replay.getByRole('button', { name: /^直播商品/ }).tap()
  await page.getByRole('dialog', { name: '直播商品' }).getByRole('button', { name: '山野集 厄瓜多尔白虾' }).tap()
  await expect(pageNamed(page, 'ProductDetail')).toBeVisible()
  // The second is read only after the video has paused, as it would otherwise run on after the
  // reading.
  await expect.poll(() => video.evaluate(({ paused }: HTMLVideoElement) => paused)).toBe(true)
  const left = await playedSeconds()
  // Waiting starts before the step back, or a quick response could be missed.
  const response = page.waitForResponse(/live\/replay\/get/)
  await page.goBack()
  await response
  // The button covers the whole page, but the goods lie over its lower part. So the tap is near the top.
  await page.getByRole('button', { name: '关闭' }).tap({ position: { x: 195, y: 40 } })
  await expect(replay.getByRole('button', { name: '第2场' })).toHaveAttribute('aria-pressed', 'true')
  // An exact match also needs the replay to stay paused after the return.
  expect(await playedSeconds()).toBe(left)
})

test('a product set can be bought from a replay', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto('/#/live/back?liveId=8022')
  await page.getByRole('button', { name: /^直播商品/ }).tap()
  const set = page.getByRole('article').filter({ hasText: '下午茶分享套装' })
  await set.getByRole('button', { name: '去抢购' }).tap()
  await page.getByRole('dialog', { name: '选择商品规格' }).getByRole('button', { name: '立即购买' }).tap()
  await expect(pageNamed(page, 'OrderConfirm').getByText('下午茶分享套装')).toBeVisible()
})
