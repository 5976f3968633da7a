/*
 * Checks how the shop starts in a browser: the picture at the first launch, a shared link, storage
 * that throws, and zooming with two fingers. The tests drive a page and then read the list of open
 * pages, the requests that the sandbox has recorded, or the browser's visual viewport. Whatever is
 * meant to influence a load, such as the stopped clock, the held requests or the init script, has
 * to be in place before the navigation.
 */
import type { Page } from '@playwright/test'
import {
  drag,
  expect,
  holdRequests,
  openHome,
  openPage,
  pageNamed,
  namesOfOpenPages,
  topPageQuery,
  stopClock,
  postToServer,
  test,
} from '../shopper'

test('the first launch greets with a picture, later ones go straight to the home page', async ({ page, sandbox }) => {
  const { passed, stepUntilSeen, tapWhenSeen } = await stopClock(page)
  await page.goto('/')
  await tapWhenSeen(page.getByText('跳过'))
  await stepUntilSeen(pageNamed(page, 'Index'))
  expect(passed()).toBeLessThan(3000) // after 3 seconds, the picture would disappear by itself
  await page.clock.resume()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index'])

  // Leaving for about:blank ends the first document, so the next goto starts the app afresh while
  // the browser context keeps its storage.
  await page.goto('about:blank')
  await page.goto('/')
  await expect(pageNamed(page, 'Index')).toBeVisible()
  expect(await namesOfOpenPages(page)).toEqual(['Index'])
  const pages = await sandbox.requests('/api/frontapi/cms/page/release/get')
  // The count covers both launches, so a second launch that asked for type 21 again would make it
  // 2.
  expect(pages.filter(({ query }) => query.type === '21')).toHaveLength(1)
})

test('a shared link opens its product only once, even if text follows the link or the page reloads early', async ({
  page,
  sandbox,
}) => {
  const share = { type: 2, bizValue: '{"mpId":1102010100}', platformId: 1 }
  const { shareCode } = await postToServer(page, '/social-web/frontapi/common/share/code/add', share)
  const respond = await holdRequests(page, /share\/param\/get/)
  // The comma and the words after it become part of the shareCode parameter, yet the product page
  // is later expected to have the bare code.
  await page.goto(`/?shareName=小明&shareCode=${shareCode}，快来看`)
  await expect(pageNamed(page, 'Index')).toBeVisible()
  // Both reloads happen while the answer about the link is held back, so the app starts three
  // times before it can open the product.
  for (let load = 0; load < 2; load++) await page.reload()
  respond()
  await expect(pageNamed(page, 'ProductDetail')).toBeVisible()
  expect(await topPageQuery(page)).toMatchObject({ mpId: '1102010100', shareCode, shareName: '小明' })
  await page.goBack()
  await expect(pageNamed(page, 'Index')).toBeVisible()
  expect(await namesOfOpenPages(page)).toEqual(['Index'])

  const countShareRequests = async () => (await sandbox.requests('/social-web/frontapi/common/share/param/get')).length
  const before = await countShareRequests()
  await page.reload()
  await expect(pageNamed(page, 'Index').locator('[data-id]').nth(1)).toBeVisible()
  await page.waitForLoadState('networkidle')
  // The home page is loaded once more without a link to resolve: the count must not grow, and no
  // product may open on top.
  expect([await countShareRequests(), await namesOfOpenPages(page)]).toEqual([before, ['Index']])
})

test('a browser that refuses to store anything still opens the shop', async ({ page, sandbox }) => {
  // Reading window.localStorage itself throws here, so code fails even before it calls getItem or
  // setItem.
  await page.addInitScript(() =>
    Object.defineProperty(window, 'localStorage', {
      configurable: true,
      get() {
        throw new DOMException('The operation is insecure.', 'SecurityError')
      },
    }),
  )
  await page.goto('/#/index')
  await expect(pageNamed(page, 'Index')).toBeVisible()
  await sandbox.logIn(page)
  await openPage(page, 'MyAddress')
  await expect(page.getByRole('button', { name: '新增收货地址' })).toBeVisible()
})

test.describe('two fingers enlarge a page', () => {
  const pinchToZoom = async (page: Page, x: number, y: number) => {
    const phone = await page.context().newCDPSession(page)
    await phone.send('Input.synthesizePinchGesture', { x, y, scaleFactor: 2 })
    await expect.poll(() => page.evaluate(() => visualViewport!.scale)).toBeCloseTo(2)
  }
  const readViewportTop = (page: Page) => page.evaluate(() => visualViewport!.offsetTop)

  test('even on a carousel, and one finger then scrolls it back to the top', async ({ page }) => {
    await openHome(page)
    const { x, y } = (await page.locator('.swiper').first().boundingBox())!
    await pinchToZoom(page, x + 100, y + 50)
    expect(await readViewportTop(page)).toBeGreaterThan(50)
    // The code that scrolls a zoomed page loads last, so the drag is repeated until it works.
    await expect(async () => {
      await drag(page, [150, 100], [150, 600])
      expect(await readViewportTop(page)).toBe(0)
    }).toPass()
  })

  test('where they touch it, not at the field that has the focus', async ({ page }) => {
    await page.goto('/#/search')
    await pageNamed(page, 'Search').getByRole('textbox').focus()
    // The point under the fingers stays in place, so doubling the scale at y = 600 moves the
    // viewport down by about 600 - 600 / 2 = 300. Zooming around a point near the top would leave
    // the offset close to 0.
    await pinchToZoom(page, 150, 600)
    expect(await readViewportTop(page)).toBeGreaterThan(200)
  })
})
