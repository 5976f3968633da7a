/*
 * Scrolls the home page down to its 25th listed item, opens that product and steps back, then
 * checks that the scroll position and the number of list requests are those taken before the tap.
 */
import { expect, openHome, test } from './shopper'

test('the home page is as it was left: same place, nothing fetched again', async ({ page, sandbox }) => {
  const rows = '/api/frontapi/cms/module/product/list'
  await openHome(page, sandbox)
  const home = page.locator('[data-page=Index] .page__scroller')
  const row = home.locator('[aria-posinset="25"]').last()
  // Each failed try scrolls 600 pixels further, until at least 90% of the row is in view.
  await expect(async () => {
    await home.evaluate((scroller) => scroller.scrollBy(0, 600))
    await expect(row).toBeInViewport({ ratio: 0.9, timeout: 100 })
  }).toPass({ intervals: [100] })
  await row.evaluate((item) => item.scrollIntoView({ block: 'center' })) // clear of the bars, or the tap would scroll
  const place = () => home.evaluate(({ scrollTop }) => scrollTop)
  const [before, asked] = [await place(), (await sandbox.requests(rows)).length]

  await row.tap({ position: { x: 80, y: 80 } })
  await expect(page.locator('[data-page=ProductDetail]')).toBeVisible()
  await page.goBack()
  await expect(row).toBeInViewport()
  expect(await place()).toBe(before)
  expect((await sandbox.requests(rows)).length).toBe(asked)
})
