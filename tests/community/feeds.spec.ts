import { expect, openHome, test } from '../shopper'

test('a guest finds posts on a topic, and after the login likes one', async ({ page, sandbox }) => {
  await openHome(page)
  await page.goto('/#/community')
  const tab = page.locator('[data-page=Community]')
  await tab.getByRole('tab', { name: '关注' }).tap()
  await expect(tab.getByText('登录后即可查看关注动态~')).toBeVisible()

  await sandbox.logIn(page)
  await page.reload()
  await tab.getByRole('button', { name: '#周末去露营#' }).tap()
  const cards = tab.getByRole('article')
  await expect(cards.filter({ hasText: '草莓' })).toHaveCount(0)
  const card = cards.filter({ hasText: '第一次露营带什么' })
  const like = card.getByRole('button', { name: '点赞' })
  await expect(like).toHaveAttribute('aria-pressed', 'false')
  await like.tap()
  await expect(like).toHaveAttribute('aria-pressed', 'true')

  // Behind another block it stays as it was.
  await tab.getByRole('tab', { name: '关注' }).tap()
  await expect(tab.getByText('关注列表还是空的哦~')).toBeVisible()
  await tab.getByRole('tab', { name: '相似' }).tap()
  await expect(like).toHaveAttribute('aria-pressed', 'true')
  await card.getByRole('button', { name: '追风' }).tap()
  await expect(page.locator('[data-page=ProductDetail]')).toBeVisible()
})

test('activities are narrowed down by theme and state, and the newest ones keep to it', async ({ page, sandbox }) => {
  await openHome(page)
  await page.goto('/#/community')
  const tab = page.locator('[data-page=Community]')
  await tab.getByRole('tab', { name: '活动' }).tap()
  await tab.getByRole('tab', { name: '所用' }).tap()
  await expect(tab.getByText('咖啡品鉴会')).toHaveCount(0)
  for (const [menu, option] of [
    ['报名状态', '报名未开始'],
    ['最热', '最新'],
  ]) {
    await tab.getByRole('button', { name: menu, exact: true }).tap()
    await page.getByRole('button', { name: option, exact: true }).tap()
  }
  await expect(tab.getByText('露营好物交换集市')).toBeVisible()
  const asked = await sandbox.requests('/search/frontapi/activity/list')
  expect(asked.at(-1)!.body).toMatchObject({ type: 3, sortType: 3, applyStatus: [1], activityStatus: [1, 2] })
})
