import { askAnything, expect, openHome, openPage, test } from '../shopper'

const questions = '/membra-web/frontapi/login/log/list'

test('what a tunnel has cost comes back by itself: the page in sight at once, the one beneath when it is shown', async ({
  page,
  context,
  sandbox,
}) => {
  await openHome(page)
  await sandbox.logIn(page, '13800000000')
  const log = page.locator('[data-page=MyLog]')
  await openPage(page, 'MyLog')
  await expect(log.getByText('登录').first()).toBeVisible()
  await page.goBack()

  await context.setOffline(true)
  await openPage(page, 'MyLog')
  await expect(log.getByRole('button', { name: /重/ })).toBeVisible()
  await openPage(page, 'AboutUs')
  const about = page.locator('[data-page=AboutUs]')
  await expect(about.getByText('页面没有加载成功')).toBeVisible()

  const { length } = await sandbox.requests(questions)
  await context.setOffline(false)
  await expect(about.getByText('隐私政策')).toBeVisible()
  expect(await sandbox.requests(questions)).toHaveLength(length)
  await page.goBack()
  await expect(log.getByText('登录').first()).toBeVisible()
})

test('pictures that got lost on a weak line come as soon as something gets through', async ({ page }) => {
  await openHome(page)
  let isWeak = true
  await page.route('**', (route) =>
    isWeak && route.request().resourceType() === 'image' ? route.abort() : route.fallback(),
  )
  await openPage(page, 'SearchResult', { keyword: '苹果' })
  const pictures = page.locator('[data-page=SearchResult] .goods-picture img')
  const widths = () =>
    pictures.evaluateAll((all: HTMLImageElement[]) => all.map((one) => one.complete && one.naturalWidth))
  await expect.poll(widths).toEqual([0, 0, 0])
  isWeak = false
  await expect.poll(async () => (await askAnything(page), widths())).not.toContain(0)
})
