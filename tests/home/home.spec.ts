/*
 * Checks how the home page behaves while it is scrolled, covered and left. Most tests scroll in
 * small steps inside a retried block, because the wanted item may not be there or in view yet, and
 * then measure what is on screen. The sandbox stands in for the services: it plans replies before
 * the page opens and lists the requests it got afterwards. The tests with an advert are grouped at
 * the end under an option of their own, as an advert lies over the page.
 */
import type { Route } from '@playwright/test'
import { expect, openHome, pageNamed, test } from '../shopper'

test('after a step back, the home page has the same scroll position and loads no goods again', async ({
  page,
  sandbox,
}) => {
  const rows = '/api/frontapi/cms/module/product/list'
  await openHome(page)
  const home = pageNamed(page, 'Index').locator('.page__scroller')
  const row = home.locator('[aria-posinset="25"]').last()
  await expect(async () => {
    await home.evaluate((scroller) => scroller.scrollBy(0, 600))
    await expect(row).toBeInViewport({ ratio: 0.9, timeout: 100 })
  }).toPass({ intervals: [100] })
  await row.evaluate((item) => item.scrollIntoView({ block: 'center' })) // in the middle of the screen, no bar covers the row
  const readScrollTop = () => home.evaluate(({ scrollTop }) => scrollTop)
  const before = await readScrollTop()

  // `row.tap` would scroll the page if something covered the row for a moment.
  const { x, y } = (await row.boundingBox())!
  // Both the box and the touch use viewport coordinates, so the tap lands 80 pixels in from the
  // row's top left corner.
  await page.touchscreen.tap(x + 80, y + 80)
  await expect(pageNamed(page, 'ProductDetail')).toBeVisible()
  const requestCount = (await sandbox.requests(rows)).length // counted only now, since the scroll may have loaded more rows
  await page.goBack()
  await expect(row).toBeInViewport()
  expect(await readScrollTop()).toBe(before)
  expect((await sandbox.requests(rows)).length).toBe(requestCount)
})

test('the list of stores stops loading after two empty pages, even if the service promises more', async ({
  page,
  sandbox,
}) => {
  const path = '/search/frontapi/store/list'
  // Planned before the page opens, so that the first request gets it, too. The reply has no list
  // but claims a next page, so the flag alone would keep the loading going.
  await sandbox.planResponse({ path, times: 99, reply: { code: '0', data: { isHaveNext: 1 } } })
  await openHome(page)
  // The same path can also be asked without `showProduct`. Such requests don't count here.
  const countProductRequests = async () => (await sandbox.requests(path)).filter(({ body }) => body.showProduct).length
  const home = pageNamed(page, 'Index').locator('.page__scroller')
  await expect(async () => {
    await home.evaluate((scroller) => scroller.scrollBy(0, 600))
    // A plain `expect` throws while the count is still below 2, which makes `toPass` scroll again.
    expect(await countProductRequests()).toBe(2)
  }).toPass({ intervals: [100] })
  await page.waitForTimeout(500) // enough time for many more requests
  expect(await countProductRequests()).toBe(2)
})

test('the floating wheel moves away from the button “加入购物车”, although a headline above has moved out', async ({
  page,
}) => {
  await openHome(page)
  const home = pageNamed(page, 'Index').locator('.page__scroller')
  // The case needs a headline that has already moved out but is still in the document, where it
  // could wrongly count as something to avoid.
  await expect(home.locator('.turning-rows__row--leaving').first()).toBeAttached()
  const wheel = pageNamed(page, 'Index').locator('.cms-suspension')
  await expect(async () => {
    await home.evaluate((scroller) => scroller.scrollBy(0, 600))
    await expect(wheel).toBeVisible({ timeout: 700 })
    await expect(home.locator('[aria-posinset="6"]')).toBeInViewport({ timeout: 100 })
  }).toPass()
  const bottom = (await wheel.boundingBox())!.y + 60
  const add = await home.evaluateHandle((scroller, bottom) => {
    const isInRightColumn = (button: Element) => button.getBoundingClientRect().left > scroller.clientWidth / 2
    // Takes the last match in document order whose left edge is beyond the middle, for example
    // beyond 195 in a scroller 390 wide.
    const button = [...scroller.querySelectorAll('[aria-posinset] [aria-label=加入购物车]')].findLast(isInRightColumn)!
    // With the line at 560 and the button's lower edge at 700, this scrolls by 140 and brings that
    // edge to 560.
    scroller.scrollBy(0, button.getBoundingClientRect().bottom - bottom)
    return button
  }, bottom)
  const isFree = () =>
    add.evaluate((button) => {
      const { left, top, width, height } = button.getBoundingClientRect()
      // Asks which element is on top at the button's centre. If the wheel covers it, the answer is
      // the wheel and the result is false. An icon inside the button still counts as the button.
      return button.contains(document.elementFromPoint(left + width / 2, top + height / 2))
    })
  await page.waitForTimeout(1000) // waits until the floating wheel is back, which is half hidden during a scroll
  await expect.poll(isFree).toBe(true)
})

test('a guest who steps back from the login finds the sheet for the cart still open', async ({ page }) => {
  await openHome(page)
  const home = pageNamed(page, 'Index').locator('.page__scroller')
  const add = home
    .getByRole('listitem')
    .filter({ hasText: '骑士长靴' })
    .first()
    .getByRole('button', { name: '加入购物车' })
  await expect(async () => {
    await home.evaluate((scroller) => scroller.scrollBy(0, 300))
    await expect(add).toBeInViewport({ timeout: 100 })
  }).toPass({ intervals: [100] })
  await add.tap()
  const sheet = page.getByRole('dialog').filter({ hasText: '购买数量' })
  await expect(sheet.getByRole('checkbox', { checked: true })).toHaveCount(2) // a colour and a size are preselected
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  await expect(pageNamed(page, 'UserLogin')).toBeVisible()
  // Leaves the login for the home page. The sheet has to survive this step, although it was opened
  // before the login.
  await page.goBack()
  await expect(pageNamed(page, 'Index')).toBeVisible()
  await page.waitForTimeout(500) // enough time for the sheet to slide out
  await expect(sheet).toBeVisible()
})

test.describe('the advert', () => {
  test.use({ hasAdvert: true })

  test('greets the shopper and closes by itself', async ({ page }) => {
    await openHome(page)
    await expect(page.getByAltText('查看活动')).toBeVisible()
    await expect(page.getByAltText('查看活动')).toBeHidden()
  })

  // One picture is limited by its width (ratio 3.1), the other by its height (ratio 0.35).
  for (const [width, height] of [
    [1240, 400],
    [500, 1440],
  ])
    test(`shows all of a picture of ${width} by ${height}`, async ({ page, sandbox }) => {
      const body = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"/>`
      // The drawing is empty, but its width and height attributes give the image its natural size.
      await page.route('**/advert.svg*', (route) => route.fulfill({ contentType: 'image/svg+xml', body }))
      const picture = { type: 1, material_content: { picture: { img: '/advert.svg' } } }
      const reply = { code: '0', data: { adInfos: [{ adMaterialList: [picture] }] } }
      await sandbox.planResponse({ path: '/search/ad/search', query: { space: '204' }, reply })
      await openHome(page)
      const advert = page.getByAltText('查看活动')
      // 750 of these units make up the screen's width, so one is 0.5 pixels on a screen 375 wide.
      const rpx = page.viewportSize()!.width / 750
      await expect(async () => {
        const shown = (await advert.boundingBox())!
        expect(shown.width / shown.height).toBeCloseTo(width / height, 1)
        // The picture must touch one side of a box of 620 by 720 units. 1240 by 400 becomes 620 by
        // 200, so the larger share is 620/620 = 1. 500 by 1440 becomes 250 by 720, so it is
        // 720/720 = 1.
        expect(Math.max(shown.width / 620, shown.height / 720) / rpx).toBeCloseTo(1, 1)
      }).toPass({ timeout: 15_000 }) // repeated, since the advert shrinks to its size while it opens
    })

  test('closes by the browser’s back button without leaving the shop', async ({ page }) => {
    await openHome(page)
    await expect(page.getByAltText('查看活动')).toBeVisible()
    await page.goBack()
    await expect(page.getByAltText('查看活动')).toBeHidden({ timeout: 2000 })
    // The tab bar can be used only if the step back closed the advert and left the shop loaded.
    await page.getByRole('button', { name: '我的' }).tap()
    await expect(pageNamed(page, 'Mine')).toBeVisible()
  })

  test('closes by a tap on its countdown', async ({ page }) => {
    await openHome(page)
    await page.getByRole('button', { name: '跳过' }).tap()
    await expect(page.getByAltText('查看活动')).toBeHidden({ timeout: 2000 })
    await expect(pageNamed(page, 'Index')).toBeVisible()
  })

  test('waits until an open sheet is closed if it loads late', async ({ page }) => {
    // Resolves with the first matching request and doesn't answer it, so the advert stays pending
    // until `continue` is called. It is set up before the page opens, so that the request can't
    // slip past.
    const heldRoute = new Promise<Route>((resolve) => void page.route(/ad\/search\?.*\bspace=204\b/, resolve))
    await openHome(page)
    const home = pageNamed(page, 'Index').locator('.page__scroller')
    const boots = home.getByRole('listitem').filter({ hasText: '骑士长靴' }).first()
    await expect(async () => {
      await home.evaluate((scroller) => scroller.scrollBy(0, 300))
      await expect(boots).toContainText('¥', { timeout: 100 })
    }).toPass({ intervals: [100] })
    await boots.getByRole('button', { name: '加入购物车' }).tap()
    await expect(page.getByText('购买数量')).toBeVisible()

    const advert = page.getByAltText('查看活动')
    await (await heldRoute).continue()
    await page.waitForTimeout(2500) // enough time for the picture to load and the scrolling to end
    // Counts once without retrying: the advert must be absent at this moment, not just at some
    // later one.
    expect(await advert.count()).toBe(0)
    await page.getByRole('dialog').getByRole('button', { name: '关闭' }).tap()
    await expect(advert).toBeVisible()
  })
})
