/*
 * Follows one logged-in member from the square of lives into its search and back. A search without
 * results comes first, then a coming live gets a reminder. The subscriber count read before that
 * tap is the measure for both pages, which must show one more afterwards.
 */
import { expect, loseResponse, pageNamed, test } from '../shopper'

test('a reminder that is set in the search for lives also shows in the list of coming lives', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  await page.goto('/#/live/area')
  const square = pageNamed(page, 'LiveArea')
  await square.getByRole('button', { name: /直播中.*果园现场直播/ }).tap()
  await expect(pageNamed(page, 'Livestream')).toBeVisible()
  await page.goBack()

  await square.getByRole('tab', { name: '关注' }).tap()
  await expect(square.getByText('关注列表还是空的呦~')).toBeVisible()
  await square.getByRole('tab', { name: '预告' }).tap()
  await square.getByRole('button', { name: /请输入您想搜索/ }).tap()
  const search = pageNamed(page, 'LiveSearch')
  const field = search.getByPlaceholder(/请输入您想搜索/)
  await field.fill('没有这样的直播')
  await field.press('Enter')
  await expect(search.getByText('没有找到相关搜索结果')).toBeVisible()
  await field.fill('水蜜桃预售')
  await field.press('Enter')
  // The pattern admits only digits followed by 订阅, and parseInt stops at the first character that
  // isn't a digit. So 12订阅 gives 12, and 13订阅 is expected after the tap.
  const count = search.getByText(/^\d+订阅$/)
  const before = parseInt(await count.innerText())
  await loseResponse(page, '/subscribe/update')
  await search.getByRole('button', { name: '订阅提醒' }).tap()
  await expect(search.getByRole('button', { name: '取消提醒' })).toBeVisible()
  await expect(count).toHaveText(`${before + 1}订阅`)

  await page.goBack()
  await expect(square.getByText(`${before + 1}订阅`)).toBeVisible()
  await expect(square.getByRole('button', { name: '取消提醒' })).toHaveCount(1)
})
