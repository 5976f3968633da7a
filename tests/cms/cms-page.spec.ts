/*
 * Checks pages that are built from released lists of modules: reloading, tabs, scroll positions,
 * region changes, links and the way back. The tests either use the sandbox's own pages or replace
 * the answer for the release path, then look at positions on the screen and at what is still in
 * the document. Locators look an element up anew each time, while element handles stay with one
 * node, so handles serve to tell whether a block was kept or replaced. Goods load late, so the
 * tests wait for a price before they measure them.
 */
import type { Locator } from '@playwright/test'
import type { PageName } from '@/kit/pages'
import type { CmsModule, CmsPage } from '../../src/api/cms'
import { drag, expect, recordToasts, openApp, openHome, openPage, pageNamed, namesOfOpenPages, test } from '../shopper'

const release = '/api/frontapi/cms/page/release/get'
const rowsPath = (kind: string) => `/api/frontapi/cms/module/${kind}/list`
const refusal = { code: '1', message: '系统繁忙' }

/**
 * Edges are relative to the screen, so two of them can be compared only while the page isn't
 * scrolling. The side is passed as an argument because the function runs in the browser and can't
 * see the test's variables.
 */
const edgeOf = (side: 'top' | 'bottom', element: Locator) =>
  element.evaluate((element, side) => element.getBoundingClientRect()[side], side)

/** Checks that one element ends where the other begins. */
const expectAdjoining = (upper: Locator, lower: Locator) =>
  expect.poll(async () => Math.abs((await edgeOf('top', lower)) - (await edgeOf('bottom', upper)))).toBeLessThan(2)

const scrollBy = (screen: Locator, distance: number) =>
  screen.locator('.page__scroller').evaluate((scroller, distance) => scroller.scrollBy(0, distance), distance)

/** Scrolls down until the target is on the screen. Blocks are rendered only when the shopper comes near them. */
const scrollDownTo = (screen: Locator, target: Locator) =>
  expect(async () => {
    await scrollBy(screen, 400)
    await expect(target).toBeInViewport({ timeout: 100 })
  }).toPass({ intervals: [100] })

test('pulling the home page reloads all rows without stopping the video, and keeps the old rows if it fails', async ({
  page,
  request,
  sandbox,
}) => {
  const loadReleasedPage = async (type: number): Promise<CmsPage> =>
    (await (await request.get(release, { params: { type } })).json()).data
  const pages = await Promise.all([1, 12].map(loadReleasedPage))
  const modules = pages.flatMap(({ moduleList = [] }) => moduleList)
  // Takes the first module of each kind, in this order, which the locators below rely on. If a
  // kind is missing from both pages, reading its id below throws.
  const moduleList = ['video', 'title', 'goods', 'coupon', 'store'].map(
    (code) => modules.find(({ templateCode }) => templateCode === code) as CmsModule,
  )
  let isOffline = false
  // The flag is read at each request, so the same route can serve the page first and fail later.
  // Other release pages pass untouched.
  await page.route(
    ({ pathname, searchParams }) => pathname === release && searchParams.get('type') === '1',
    (route) => (isOffline ? route.abort() : route.fulfill({ json: { code: '0', data: { moduleList } } })),
  )
  await openHome(page)

  const [, title, goods, coupons, stores] = moduleList.map(({ id }) => page.locator(`[data-id="${id}"]`))
  async function expectRows() {
    await expect(goods).toContainText(/¥\s*\d/)
    await expect(coupons).toContainText('商品券')
    await expect(stores).toContainText('旗舰店')
  }
  await expectRows()
  // These handles stay with the first nodes, which shows at the end whether the reloads have kept
  // them.
  const heading = await title.locator('> *').elementHandle()
  const video = await page.locator('video').elementHandle()
  await page.getByRole('button', { name: '播放' }).tap()
  // The listeners run on in the page and fill the array behind this handle, which is read only at
  // the end. They are added after the tap on the play button, so that earlier events don't count.
  const breaks = await video.evaluateHandle((video: HTMLVideoElement) => {
    const breaks: string[] = []
    video.loop = true // repeated, since the video is only some seconds long
    for (const name of ['pause', 'emptied']) video.addEventListener(name, () => breaks.push(name))
    return breaks
  })

  const kinds = ['product', 'coupon', 'store']
  // Lists the pages requested so far for each kind. '1,1' means that the first page was requested
  // twice, by the first load and by one pull. Refused requests count as well and make it '1,1,1'.
  const requestedPageNumbers = () =>
    Promise.all(
      kinds.map(async (kind) => (await sandbox.requests(rowsPath(kind))).map(({ query }) => query.currentPage).join()),
    )
  const pullToRefresh = () => drag(page, [200, 330], [200, 630])
  // Waits until a pull to refresh has ended. The message of a refusal must be gone, too, since it blocks touches.
  const expectPullFinished = () => expect(page.locator('.pull-spinner, .kit-toast')).toHaveCount(0)
  const toasts = await recordToasts(page)
  const expectToast = (text: string) => expect.poll(toasts).toContain(text)

  await pullToRefresh()
  // Waits for a sign of the pull first. The check for its end passes when there is no spinner, so
  // it could pass before the spinner has appeared.
  await expect.poll(requestedPageNumbers).toEqual(['1,1', '1,1', '1,1'])
  await expectPullFinished()
  await expectRows()

  // The page itself loads, but the server refuses the requests for the rows in its blocks.
  for (const kind of kinds) await sandbox.planResponse({ path: rowsPath(kind), reply: refusal })
  await pullToRefresh()
  await expectToast(refusal.message)
  await expect.poll(requestedPageNumbers).toEqual(['1,1,1', '1,1,1', '1,1,1'])
  await expectPullFinished()
  await expectRows()

  // The request for the page itself fails, as without a network.
  isOffline = true
  await pullToRefresh()
  await expectToast('网络不给力')
  await expectPullFinished()
  await expectRows()

  expect(await heading.evaluate(({ isConnected }) => isConnected)).toBe(true)
  // Gives false if the video has left the document. The check below would then compare false with
  // false until it times out, so a replaced video can't pass, nor can one that stands still.
  const playedSeconds = () =>
    video.evaluate(({ isConnected, currentTime }: HTMLVideoElement) => isConnected && currentTime)
  await expect.poll(playedSeconds).not.toBe(await playedSeconds())
  expect(await breaks.jsonValue()).toEqual([])
})

test('the home page’s tabs stick under the header, and are as high as the chosen tab’s goods', async ({
  page,
  sandbox,
}) => {
  await openHome(page)
  const home = pageNamed(page, 'Index')
  const [head, box] = [home.locator('.cms-tabs__head'), home.locator('.cms-tabs__box')]
  const group = (index: number) => box.locator('.cms-tabs__group').nth(index)
  const current = head.getByRole('tab', { selected: true })
  const heightOf = (element: Locator) => element.evaluate(({ clientHeight }) => clientHeight)
  async function expectGroupToFillBox(index: number) {
    await expect(group(index)).toContainText(/¥\s*\d/)
    // Returns the height in px that the group leaves empty in its box: 16 px of the box itself, and the margins of the
    // group's blocks.
    const emptySpaceBelow = () =>
      group(index).evaluate((group) => group.closest('.cms-tabs__box')!.clientHeight - group.clientHeight)
    // Between 14 and 34 px may stay empty, not counting the limits. With 30 px the check passes,
    // with 40 px it fails because the box is too high for its group.
    await expect.poll(async () => Math.abs((await emptySpaceBelow()) - 24)).toBeLessThan(10)
    await expectAdjoining(home.locator('.plat-index'), head)
  }

  await scrollDownTo(home, group(0).locator('[aria-posinset="30"]'))
  await expectGroupToFillBox(0)
  const long = await heightOf(box)

  // The tap skips two tabs that were never rendered. The goods of the chosen tab load slowly.
  await sandbox.planResponse({ path: rowsPath('product'), delay: 1500 })
  await head.getByRole('tab', { name: '穿搭' }).tap()
  await expectGroupToFillBox(3)
  await expectAdjoining(head, box)
  expect(await heightOf(box)).toBeLessThan(long)
  await expect(group(1)).toBeEmpty()

  await drag(page, [60, 500], [320, 500])
  await expect(current).toContainText('尝鲜')
  await expectGroupToFillBox(2)

  // After a step back from a product, the same tab is shown.
  await group(2)
    .locator('[aria-posinset="1"]')
    .tap({ position: { x: 80, y: 80 } })
  await expect(pageNamed(page, 'ProductDetail')).toBeVisible()
  await page.goBack()
  await expect(group(2)).toBeInViewport()
  await expect(current).toContainText('尝鲜')

  // On a busy phone, a quick swipe can scroll past the next tab. The page still has to stop at that tab.
  await box.evaluate((box) => box.scrollTo({ left: 0.4 * box.clientWidth }))
  await expect(current).toContainText('特惠')
  await expectGroupToFillBox(1)
})

test('a tap on a tab scrolls to its goods, and scrolling marks the tab of the goods on the screen', async ({
  page,
}) => {
  await page.goto('/#/pages/example/marketing?type=12')
  const screen = pageNamed(page, 'ExampleMarketing')
  const head = screen.locator('.cms-tabs__head')
  const group = (index: number) => screen.locator('.cms-tabs__head + div > div').nth(index)
  const current = head.getByRole('tab', { selected: true })
  // Moves the group's lower edge to the given height on the screen: from 900 to 260 the page
  // scrolls by 640. A negative distance scrolls back up.
  const scrollGroupEndTo = async (index: number, to: number) =>
    scrollBy(screen, (await edgeOf('bottom', group(index))) - to)

  await scrollDownTo(screen, head)
  // Groups that are still loading could change their height later and shift the positions used
  // below.
  for (const index of [0, 1, 2, 3]) await expect(group(index).locator('.goods-rows--waiting')).toHaveCount(0)
  await head.getByRole('tab', { name: '鞋服' }).tap()
  await expectAdjoining(head, group(2))
  await expect(current).toHaveText('鞋服')

  // The last group is too short to scroll up to the tabs. Its tab still stays marked when the page has stopped.
  await head.getByRole('tab', { name: '路上吃的' }).tap()
  await expect(group(3)).toBeInViewport({ ratio: 0.99 })
  await page.waitForTimeout(1000)
  await expect(current).toHaveText('路上吃的')

  // Makes the goods above higher, so that they push the group away. `overflowAnchor` is switched off, since iPhones
  // don't keep the scroll position by themselves.
  await screen.locator('.page__scroller').evaluate((scroller) => (scroller.style.overflowAnchor = 'none'))
  await group(0).evaluate((group) => (group.style.paddingTop = '300px'))
  await expect(group(3)).toBeInViewport({ ratio: 0.99 })
  await expect(current).toHaveText('路上吃的')

  // The mark changes when a group's end passes a height between 140 and 260 px. With the end of
  // group 0 at 260 its own tab is marked, at 140 that of group 1. The last row scrolls back up and
  // must return the mark from 鞋服 to 球类健身.
  for (const [index, end, marked] of [
    [0, 260, '露营骑行'],
    [0, 140, '球类健身'],
    [1, 140, '鞋服'],
    [1, 260, '球类健身'],
  ] as const) {
    await scrollGroupEndTo(index, end)
    await expect(current).toHaveText(marked)
  }
})

test('the home page keeps its scroll position when it reloads for another region', async ({ page, request }) => {
  const festival = await (await request.get(release, { params: { type: 2, id: 201 } })).json()
  await page.route(
    ({ pathname, searchParams }) => pathname === release && searchParams.get('type') === '1',
    (route) => route.fulfill({ json: festival }),
  )
  await openHome(page)
  const home = pageNamed(page, 'Index')
  const foot = home.getByText('活动时间与优惠以下单页为准')
  await scrollDownTo(home, foot)
  const tile = home.locator('.goods-tile').last()
  await expect(tile).toContainText(/¥\s*\d/)
  // The goods can push the text away when they load, so it is looked for again before its position
  // is noted.
  await scrollDownTo(home, foot)
  const [before, oldTile] = [await edgeOf('top', foot), await tile.elementHandle()]

  await page.evaluate(() => {
    const { minCache, router } = window.$utils
    minCache.set('location', { ...minCache.get('location'), regionCode: '310104' })
    router.push({ name: 'ProductDetail', params: { mpId: 1 } })
  })
  await expect(pageNamed(page, 'ProductDetail')).toBeVisible()
  await page.goBack()
  // Until the old tile is gone, the checks below could be met by the old goods.
  await expect.poll(() => oldTile.evaluate(({ isConnected }) => isConnected)).toBe(false)
  await expect(tile).toContainText(/¥\s*\d/)
  await expect.poll(async () => Math.abs((await edgeOf('top', foot)) - before)).toBeLessThan(20)
})

test('goods of another region replace those on the screen without an empty frame', async ({ page }) => {
  await openHome(page)
  const home = pageNamed(page, 'Index')
  const tiles = home.locator('.goods-tile')
  await expect(async () => {
    await scrollBy(home, 700)
    expect(await home.locator('.page__scroller').evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(5000)
  }).toPass({ intervals: [300] })
  await expect(tiles.last()).toContainText(/¥\s*\d/)
  /** Returns the position in the list for the goods in the middle of the screen. */
  const middlePositionInList = () =>
    home.evaluate(() =>
      Number(document.elementFromPoint(100, innerHeight / 2)?.closest('[aria-posinset]')?.ariaPosInSet),
    )
  const before = await middlePositionInList()
  await openPage(page, 'AboutUs')
  // The object lives in the page and is updated frame by frame, so even a single empty frame is
  // caught. It starts at 99, well above the number of tiles that fit on the screen, so that the
  // first count replaces it.
  const fewest = await home.evaluateHandle((home) => {
    const fewest = { tiles: 99 }
    const recordFewestTiles = () => {
      const boxes = [...home.querySelectorAll('.goods-tile')].map((tile) => tile.getBoundingClientRect())
      const inSight = boxes.filter(({ top, bottom }) => top < innerHeight && bottom > 0)
      // Frames in which another page hides the home page don't count.
      if (getComputedStyle(home).visibility === 'visible') fewest.tiles = Math.min(fewest.tiles, inSight.length)
      requestAnimationFrame(recordFewestTiles)
    }
    recordFewestTiles()
    return fewest
  })
  for (const regionCode of ['310104', '310105', '310106']) {
    const oldTile = (await tiles.last().elementHandle())!
    await page.evaluate((regionCode) => {
      const { minCache } = window.$utils
      minCache.set('location', { ...minCache.get('location'), regionCode })
    }, regionCode)
    await page.goBack()
    await expect.poll(() => oldTile.evaluate(({ isConnected }) => isConnected)).toBe(false)
    await expect(tiles.last()).toContainText(/¥\s*\d/)
    // Without goods at that point the position is NaN, which fails this check too.
    expect(Math.abs((await middlePositionInList()) - before)).toBeLessThan(4)
    await openPage(page, 'AboutUs')
  }
  expect((await fewest.jsonValue()).tiles).toBeGreaterThan(0)
})

test('a page that loads while another slides over it is rendered completely after a step back', async ({ page }) => {
  // `void` drops the router's promise, so the call returns without waiting for the new page to
  // finish opening.
  const startOpeningPage = (name: PageName, params = {}) =>
    page.evaluate((to) => void window.$utils.router.push(to), { name, params })
  await openApp(page)
  const browser = await page.context().newCDPSession(page)
  const emptyCart = page.getByText('您的购物车还没有商品')
  // The request is held until the cart's content is in the document, so the response reaches a
  // page that is already covered.
  await page.route(
    ({ pathname, searchParams }) => pathname === release && searchParams.get('type') === '2',
    async (route) => {
      await browser.send('Animation.setPlaybackRate', { playbackRate: 0 }) // the cart's page never finishes sliding in
      await startOpeningPage('ExampleBackCart')
      await emptyCart.waitFor({ state: 'attached' })
      await route.continue()
    },
  )
  await startOpeningPage('ExampleMarketing', { type: 2, id: 201 })
  await emptyCart.waitFor({ state: 'attached' })
  await page.waitForTimeout(1500) // waits for the response of the covered page, which shows no change while it is paused

  await page.goBack()
  // The animations run again only after the step back, so the page below has loaded while the
  // cart's page was still sliding in.
  await browser.send('Animation.setPlaybackRate', { playbackRate: 1 })
  await expect(page.getByText('距年货大集结束')).toBeInViewport()
})

test('links to the shop itself open within the app, also those of a text', async ({ page, request, baseURL }) => {
  const shared = await request.post('/social-web/frontapi/common/share/code/add', { data: { type: 68 } })
  const links = [(await shared.json()).data.shareHref, `${baseURL}/#/activity/detail?id=7006`]
  const list = links.map((data, id) => ({ id, imgSrc: '/icon.svg', link: { type: 1, data } }))
  const moduleList = [{ id: 1, templateCode: 'single-image', templateVariable: { style: 1, list } }]
  await page.route(/release\/get\?.*\btype=1\b/, (route) =>
    route.fulfill({ json: { code: '0', data: { moduleList } } }),
  )
  const description = `<p>先<a href="${baseURL}/#/coupon/center">领一张券</a></p>`
  await page.route(/activitydetail\/activity\/get/, async (route) => {
    // Keeps the server's reply and replaces only the description, so the rest of the activity is
    // the sandbox's own data.
    const { data, ...reply } = await (await route.fetch()).json()
    await route.fulfill({ json: { ...reply, data: { ...data, description } } })
  })
  await openHome(page)

  const pictures = pageNamed(page, 'Index').getByRole('button', { name: '查看详情' })
  for (const _ of ['once', 'again']) {
    await pictures.first().tap()
    await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'IntegralMall'])
    await page.goBack()
  }
  await pictures.last().tap()
  await page.getByRole('link', { name: '领一张券' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index', 'ActivityDetail', 'CouponCenter'])
  // A link that opened in a new tab would have added a second page to the browser context.
  expect(page.context().pages()).toHaveLength(1)
})

// Without a list of modules the route below sends null as the data, which stands for a page that
// isn't released.
for (const [name, moduleList, seen] of [
  ['that is not released', undefined, '这个页面还没有发布'],
  [
    'without a navigation bar',
    [{ id: 1, templateCode: 'text', templateVariable: { textContent: '积分换好礼' } }],
    '积分换好礼',
  ],
] as const) {
  test(`every page can be left by a back button: one ${name}`, async ({ page }) => {
    await page.route(/release\/get\?.*\btype=3\b/, (route) =>
      route.fulfill({ json: { code: '0', data: moduleList ? { moduleList } : null } }),
    )
    // Opens the page directly, so the app has no earlier page to go back to and the button has to
    // lead to the home page.
    await page.goto('/#/integral-mall')
    await expect(page.getByText(seen)).toBeVisible()
    await pageNamed(page, 'IntegralMall').getByRole('button', { name: '返回' }).tap()
    await expect(pageNamed(page, 'Index')).toBeVisible()
  })
}
