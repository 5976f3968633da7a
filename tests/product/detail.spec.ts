/*
 * Tests the product page: scrolling, floating buttons, choice of variants, prices, favourites, and
 * which requests it sends when. Many stories bring responses into an awkward order by holding,
 * replacing or dropping them through routes, then check that the page settles on the right state.
 * Others count the sandbox's requests, to find data that are loaded too often or not at all.
 * Routes and listeners are set up before the page opens or the tap happens, because they don't see
 * earlier requests. Fixed pauses give an unwanted change time to show itself before a check that
 * nothing has changed.
 */
import type { Locator, Page } from '@playwright/test'
import { productByName } from '../../sandbox/world/goods/goods'
import { exampleProductIds } from '../../sandbox/world/goods/example-products'
import {
  failedResponse,
  drag,
  expect,
  holdRequests,
  setProductBlocks,
  recordToasts,
  openPage,
  pageNamed,
  tapBeforeResponse,
  postToServer,
  test,
} from '../shopper'

/** Id of the T-shirt 印花纯棉T恤, which comes in several colours, cuts and sizes. */
const shirt = 1501020300
const openProduct = (page: Page, mpId = shirt) => page.goto(`/#/product/detail?mpId=${mpId}`)
const calls = {
  product: '/back-product-web2/frontapi/product/get',
  belt: '/hermes-web/frontapi/productdetail/mp/hermesbelt/get',
  favorite: '/crm-web/frontapi/member/favorite/product/get',
}
/**
 * The start time 0 lies in the past, so the end time alone decides whether the promotion is
 * running.
 */
const makeSeckillResponse = (endTime: number) => ({
  code: '0',
  data: { hermesId: 7, singleHermesType: 1500, hermesPrice: 1.11, productSalePrice: 99, startTime: 0, endTime },
})

/**
 * Positions can be fractions of a pixel. They are rounded so that two readings can be compared
 * exactly.
 */
const scrollTop = (productPage: Locator) =>
  productPage.locator('.page__scroller').evaluate((scroller) => Math.round(scroller.scrollTop))

/**
 * Measured from the top of the window, not of the scrolled content. The value shrinks as the page
 * scrolls towards the section.
 */
const sectionTopOf = (productPage: Locator, section: string) =>
  productPage.locator(`[data-section=${section}]`).evaluate((element) => element.getBoundingClientRect().top)

test('two product pages on top of each other keep separate scroll positions', async ({ page }) => {
  await openProduct(page)
  // Neither locator is resolved yet. The second finds nothing until a tap on a recommended product
  // opens another page above the first.
  const [first, second] = [0, 1].map((index) => page.locator('[data-page=ProductDetail]').nth(index))
  await first.locator('[data-section=goods-recommend-details]').scrollIntoViewIfNeeded()
  const goods = first.locator('[data-section=goods-recommend-details] img').first()
  await goods.scrollIntoViewIfNeeded()
  await goods.tap()
  await expect(second.getByText('已选').or(second.getByText('送至')).first()).toBeVisible()
  // The position is read after the second page has opened, and must stay the same while that page
  // scrolls and when it closes.
  const left = await scrollTop(first)
  expect(left).toBeGreaterThan(0)

  await second.locator('.page__scroller').evaluate((scroller) => scroller.scrollTo(0, 200))
  await second.getByRole('tab', { name: '详情' }).tap()
  await expect(second.getByRole('heading', { name: '商品详情' })).toBeInViewport()
  await expect(second.getByRole('tab', { name: '详情' })).toHaveAttribute('aria-selected', 'true')
  expect(await scrollTop(first)).toBe(left)

  await page.goBack()
  await expect(second).toHaveCount(0)
  expect(await scrollTop(first)).toBe(left)
  const similar = first.getByRole('tab', { name: '相似商品' })
  await similar.tap()
  // Polled, since the page may still be scrolling. Below 60 pixels, the section has arrived at the
  // top.
  await expect.poll(() => sectionTopOf(first, 'goods-recommend-details')).toBeLessThan(60)
  await expect(similar).toHaveAttribute('aria-selected', 'true')
  await first.getByRole('tab', { name: '评价' }).tap()
  await expect(first.getByRole('button', { name: /^商品评价/ })).toBeInViewport()
  await first.getByRole('button', { name: '加入购物车' }).last().tap()
  await expect(page.getByRole('dialog', { name: '选择商品规格' })).toBeVisible()
})

test('a swipe that begins on the product page’s floating buttons scrolls the page, and the live stays at the bottom', async ({
  page,
}) => {
  const live = { progress: { liveId: 1 }, progressProducts: [{ pictureUrl: '', price: 9 }] }
  await page.route('**/store/live/get*', (route) => route.fulfill({ json: { code: '0', data: live } }))
  const card = page.getByRole('button', { name: /店铺直播/ })
  await openProduct(page)
  const readCardTop = async () => (await card.boundingBox())?.y
  // The card belongs in the lowest quarter of the window: in one 800 pixels high, its top has to
  // be below 600.
  await expect.poll(readCardTop).toBeGreaterThan(0.75 * page.viewportSize()!.height)
  const foot = await readCardTop()
  for (const row of ['.coupon-box__line', '.select-box__chosen']) {
    const covered = page.locator(row).first()
    await covered.evaluate((row, foot) => {
      // Moves the row to the same height as the card. With the row at 900 and the card at 650, the
      // page scrolls by 250. The card then lies over the row and must still not give way.
      const distance = row.getBoundingClientRect().top - foot!
      row.closest('.page__scroller')!.scrollBy(0, distance)
    }, foot)
    await page.waitForTimeout(700) // floating buttons move only once the page has stopped scrolling
    expect(await readCardTop()).toBe(foot)
  }
  for (const floating of [card, page.getByRole('button', { name: '分享赚' })]) {
    const before = await scrollTop(pageNamed(page, 'ProductDetail'))
    const { x, y } = (await floating.boundingBox())!
    // The finger starts 20 pixels inside the button and moves up by 170. The page has to follow by
    // more than 100, which leaves room for the part of the gesture that is used up before
    // scrolling begins.
    await drag(page, [x + 20, y + 20], [x + 20, y - 150])
    await expect.poll(() => scrollTop(pageNamed(page, 'ProductDetail'))).toBeGreaterThan(before + 100)
  }
})

test('invisible buttons for screen readers don’t push the floating share button away', async ({ page, sandbox }) => {
  await setProductBlocks(sandbox, 'product-info', 'product-content', 'shop-recommend', 'product-content')
  await openProduct(page)
  const floating = page.getByRole('button', { name: '分享赚' })
  const unseen = page.locator('.for-keys').nth(3) // invisible button for keyboards, beside the goods further down
  await unseen.evaluate((button) => button.scrollIntoView({ block: 'end' }))
  await expect(floating).toBeVisible()
  const scroller = pageNamed(page, 'ProductDetail').locator('.page__scroller')
  // Scrolls one pixel down and one up again. The page stays where it was, but the button has a
  // reason to look for its place anew.
  const readButtonTop = async () => {
    for (const distance of [1, -1]) await scroller.evaluate((scroller, way) => scroller.scrollBy(0, way), distance)
    await page.waitForTimeout(700) // the button moves only once the page has stopped scrolling
    return floating.evaluate((button) => button.getBoundingClientRect().top)
  }
  const { height } = (await floating.boundingBox())!
  // Brings the top of the invisible button to the middle of the floating one. With tops at 700 and
  // 500 and a height of 40, the page scrolls by 700 - 500 - 20 = 180, which moves the invisible
  // button to 520.
  const distance = (await unseen.boundingBox())!.y - (await readButtonTop()) - height / 2
  await scroller.evaluate((scroller, distance) => scroller.scrollBy(0, distance), distance)
  const before = await readButtonTop()
  // With the invisible buttons removed, the floating one must choose the same place. A difference
  // would show that it had avoided them.
  await page.locator('.for-keys').evaluateAll((buttons) => buttons.forEach((button) => button.remove()))
  expect(await readButtonTop()).toBe(before)
})

test('the floating share button doesn’t cover a promotion’s countdown', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 664 })
  await openProduct(page, exampleProductIds.deposit)
  const [clock, earn] = [page.locator('.band__clock'), page.getByRole('button', { name: '分享赚' })]
  await expect(earn).toBeVisible()
  // The two don't overlap if the button ends above the clock or begins below it. For a clock from
  // 300 to 320 and a button 40 high, the button's top must be at most 260 or at least 320.
  const isClockUncovered = async () => {
    const [{ y: top, height }, { y, height: own }] = [(await clock.boundingBox())!, (await earn.boundingBox())!]
    return y + own <= top || y >= top + height
  }
  // Checks twice, since blocks that load later move the button again.
  const staysUncovered = async () => (await isClockUncovered()) && (await page.waitForTimeout(500), isClockUncovered())
  await expect.poll(staysUncovered).toBe(true)
})

test('late responses for an earlier variant don’t change the chosen one', async ({ page, sandbox }) => {
  // Each held request leaves a function here that answers it later. `times: 1` holds the first
  // request of a path, while the one for the newly chosen variant goes through to the server.
  const heldResponses: (() => Promise<void>)[] = []
  const holdFirstResponse = (path: string, reply: object) =>
    page.route(`**${path}*`, (route) => void heldResponses.push(() => route.fulfill({ json: reply })), { times: 1 })
  // The promotion would still run for an hour, so its band would be visible if the page accepted
  // this late response.
  await holdFirstResponse(calls.belt, makeSeckillResponse((await sandbox.now()) + 3_600_000))
  await holdFirstResponse(calls.favorite, { code: '0', data: { isFavorite: 1 } })
  await openProduct(page)
  const chosen = page.getByRole('button', { name: /^已选/ })
  await chosen.tap()
  const sizes = page.getByRole('dialog', { name: '选择商品规格' }).getByRole('group', { name: '尺码' })
  await sizes.getByRole('checkbox', { name: 'L', exact: true }).tap()
  // Closes the sheet, with the new size kept.
  await page.goBack()
  await expect(chosen).toContainText(', L')

  // Makes sure that both early requests were really caught. Otherwise the checks below would pass
  // without any late response.
  expect(heldResponses).toHaveLength(2)
  for (const respond of heldResponses) await respond()
  await page.waitForTimeout(500)
  await expect(chosen).toContainText(', L')
  // Neither the promotion nor the lit heart of the earlier variant may appear.
  await expect(page.locator('.band')).toHaveCount(0)
  await expect(page.getByRole('button', { name: '收藏', exact: true })).toBeVisible()
})

for (const minutes of [5, -5])
  test(`a promotion ends by the shop's clock on a phone that is ${minutes} minutes off`, async ({ page, sandbox }) => {
    const now = await sandbox.now()
    // The page's clock is wrong by the given minutes, whereas the sandbox keeps its own time, on
    // which the promotion's end is based.
    await page.clock.install({ time: now + minutes * 60_000 })
    const tenMinutes = 600_000
    const reply = makeSeckillResponse(now + tenMinutes)
    let isOver = false
    await page.route(`**${calls.belt}*`, (route) => (isOver ? route.continue() : route.fulfill({ json: reply })))
    await openProduct(page)
    const info = page.locator('.info-box')
    // Shortly after the start, a little less than ten minutes remain. A page that relied on the
    // phone's clock would show about 4 minutes on a phone that is 5 minutes fast, and about 14 on
    // one that is slow.
    await expect(page.locator('.band')).toContainText(/00\s*:\s*09\s*:\s*\d\d/)
    await expect(info).not.toContainText('¥')
    // Waits for all responses. A later one would set the app's clock back to the server's time, and the promotion
    // wouldn't end.
    await page.waitForLoadState('networkidle')
    // Set before the clock moves, because the page may request the offers again at the moment the
    // promotion ends. From then on the sandbox answers, and no promotion comes back.
    isOver = true
    // One minute more than the promotion lasts, so its end is clearly passed.
    await page.clock.fastForward(tenMinutes + 60_000)
    await expect(page.locator('.band')).toHaveCount(0)
    await expect(info).toContainText('¥89.00')
  })

test('a product page opens without its price, which appears as soon as it can be loaded', async ({ page }) => {
  let isDown = true
  await page.route('**/mp/pricestock/list*', (route) => (isDown ? route.abort() : route.continue()))
  await openProduct(page)
  await expect(page.getByRole('heading', { name: /印花纯棉T恤/ })).toBeVisible()
  await expect(page.locator('.info-box')).toContainText('¥--')
  // A missing price must not be taken for a product that is out of stock.
  await expect(page.getByText('到货通知')).toHaveCount(0)
  // Nothing is tapped after this, so the page has to repeat the failed request by itself.
  isDown = false
  await expect(page.locator('.info-box')).toContainText('¥89.00')
})

test('a product whose price names no variant can be bought after choosing one', async ({ page, sandbox }) => {
  // The reply has the product's own id and no variant, and it is the same whatever ids the page
  // asks for.
  const price = { mpId: shirt, salePriceWithTax: 89 }
  await page.route('**/mp/pricestock/list*', (route) => route.fulfill({ json: { code: '0', data: [price] } }))
  await sandbox.logIn(page)
  await openProduct(page)
  await page.getByRole('button', { name: /^已选 请选择属性/ }).tap()
  const sheet = page.getByRole('dialog', { name: '选择商品规格' })
  // One value from each group: colour, cut and size. The sheet knows the variant once all three
  // are set.
  for (const value of ['白色', '常规', 'M']) await sheet.getByRole('checkbox', { name: value, exact: true }).tap()
  await sheet.getByRole('button', { name: '加入购物车' }).tap()
  await expect(page.getByRole('button', { name: /^已选 白色, 常规, M/ })).toBeVisible()
  await expect(page.locator('.badge__value')).toHaveText('1')
})

test('a link to one variant opens the product page with this variant chosen', async ({ page }) => {
  const { skus } = productByName('直筒牛仔裤')
  // The variant's values, in their stored order, form the label that the page must show.
  const { id, values } = skus.at(-1)!
  await page.goto(`/#/product/detail?mpId=1502020100&childMpId=${id}`)
  await expect(page.getByRole('button', { name: `已选 ${values.join(', ')}` })).toBeVisible()
})

test('until its price has loaded, a product can’t be bought, and a tap on the heart waits', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  // The price is held before the page opens, so the states without a price last long enough to be
  // checked.
  const respond = await holdRequests(page, '/mp/pricestock/list')
  await openProduct(page)
  await expect(page.getByRole('heading', { name: /印花纯棉T恤/ })).toBeVisible()
  await expect(page.locator('.info-box')).toContainText('¥--')
  const buy = page.getByRole('button', { name: '立即购买' })
  await expect(buy).toBeDisabled()
  const request = page.waitForRequest('**/favorite/product/add')
  // The tap comes while the price is still missing. The page must remember it and send the request
  // once it knows the chosen variant.
  await tapBeforeResponse(respond, page.getByRole('button', { name: '收藏', exact: true }))
  await expect(page.locator('.info-box')).toContainText('¥89.00')
  await expect(buy).toBeEnabled()
  // Only the chosen variant becomes a favourite, not the product with all its variants. The page shows this variant as
  // a favourite.
  expect(String((await request).postDataJSON().entityId)).not.toBe(String(shirt))
  await expect(page.getByRole('button', { name: '已收藏' })).toHaveAttribute('aria-pressed', 'true')
})

test('a tap on the lit heart removes the favourite, even before the price has loaded', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  // Stored directly on the server, so that the page finds the heart lit when it opens.
  await postToServer(page, '/crm-web/frontapi/member/favorite/product/add', { entityId: shirt })
  // The function that would release the requests is ignored, so the price stays away for the whole
  // story.
  await holdRequests(page, '/mp/pricestock/list')
  await openProduct(page)
  const toasts = await recordToasts(page)
  const request = page.waitForRequest('**/favorite/product/delete')
  await page.getByRole('button', { name: '已收藏' }).tap()
  // The ids may come as strings or numbers, so they are converted before the comparison.
  expect((await request).postDataJSON().entityIds.map(Number)).toEqual([shirt])
  await expect.poll(toasts).toContain('取消收藏成功')
  await expect(page.getByRole('button', { name: '收藏', exact: true })).toBeVisible()
})

test('a product’s combos stay on the page when its price arrives late', async ({ page }) => {
  let respond = () => {}
  // The promise runs its function at once, so `respond` already releases the requests when it is
  // called below. Price requests that come after the release pass without a delay.
  const released = new Promise<void>((resolve) => (respond = resolve))
  await page.route('**/mp/pricestock/list*', (route) => released.then(() => route.continue()))
  await openProduct(page, productByName('麦饭石不粘平底锅').id)
  const combos = page.getByText('套餐(2)')
  await expect(combos).toBeVisible()
  await page.route('**/common/mp/tag/list*', () => {}) // the tags of the chosen variant never arrive
  respond()
  await expect(page.locator('.info-box')).toContainText('¥129.00')
  await expect(page.getByRole('button', { name: '立即购买' })).toBeEnabled()
  await expect(combos).toBeVisible()
})

test('the variant’s offers are requested as soon as the price arrives, even if the first offers are still loading', async ({
  page,
}) => {
  // The page waits at most 1 second for the responses that its first screen needs. The story extends this to 6 seconds,
  // for busy machines.
  await page.addInitScript(() => {
    // Replaced before the app's scripts run. Timers with a delay of exactly 1000 are lengthened to
    // 6000, and all others keep theirs.
    const later = window.setTimeout
    window.setTimeout = ((run: () => void, ms?: number, ...given: unknown[]) =>
      later(run, ms === 1000 ? 6000 : ms, ...given)) as typeof setTimeout
  })
  // The price is let through as soon as the first offers have been requested, whether or not these
  // have been answered.
  const belt = page.waitForRequest((request) => request.url().includes(calls.belt))
  await page.route(/pricestock\/list.*ids=1501020300/, (route) => belt.then(() => route.continue()))
  await page.route('**/special/info/get*', () => {}) // the first screen waits for this response
  await page.route('**/product/comment/list*', () => {}) // the second load waits for this response
  // Matches a request for offers whose id is not the shirt's own, and thus one for a variant. The
  // story passes when such a request is sent, and runs into the time limit if the page waits for
  // the blocked responses first.
  const ofVariant = page.waitForRequest(new RegExp(`${calls.belt}.*id=(?!${shirt})`))
  await openProduct(page)
  await ofVariant
})

test('a product that failed to load can be loaded again, and a deleted one says so', async ({ page, sandbox }) => {
  // An opening page requests the product twice. Both must fail, or the second response would
  // repair the page before the shopper can tap to try again.
  await sandbox.planResponse({ path: calls.product, times: 2, reply: failedResponse })
  await openProduct(page)
  await page.getByText('没有加载成功').waitFor()
  await page.getByText('重试').tap()
  await expect(page.getByRole('heading', { name: /印花纯棉T恤/ })).toBeVisible()

  // This reply is a success without a product, which the page has to tell apart from a failed
  // request.
  await sandbox.planResponse({ path: calls.product, times: 2, reply: { code: '0', data: {} } })
  await openProduct(page, 404)
  await page.getByText('商品不存在或已下架').waitFor()
  await page.getByText('去逛逛').tap()
  await expect(pageNamed(page, 'Index')).toBeVisible()
})

test('a new delivery address on the product page reloads the recommended and similar goods', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  // Fetches the real layout and adds one block for recommended goods, so the rest of the page
  // stays as the sandbox delivers it.
  await page.route(/page\/release\/get.*type=24/, async (route) => {
    const response = await route.fetch()
    const json = await response.json()
    json.data.moduleList.push({ id: 1, templateCode: 'shop-recommend' })
    await route.fulfill({ response, json })
  })
  await openProduct(page, 1101030400)
  const product = pageNamed(page, 'ProductDetail')
  // Names the lists requested for a region. A `merchantId` in the query marks the similar goods.
  // Sorting makes the result independent of the order in which the requests arrive, and a list
  // requested twice would appear twice.
  const requestedListsFor = async (region = '330106') =>
    (await sandbox.requests('/search/frontapi/recommend/mp/list'))
      .filter(({ query }) => query.areaCode === region)
      .map(({ query }) => ('merchantId' in query ? '相似商品' : '推荐'))
      .toSorted()
  const commissions = '/agent-web/api/distributionProductApi/estimateProductCommission'
  // Commissions are requested last: once at the start, and once more when the page is first shown and idle.
  await expect.poll(async () => (await sandbox.requests(commissions)).length, { timeout: 40_000 }).toBe(2)
  await expect.poll(() => requestedListsFor('310115')).toEqual(['推荐', '相似商品'])
  await product.getByText('送至').first().tap()
  await page.getByText('文二路391号西湖花园').tap()
  await expect.poll(() => requestedListsFor()).toEqual(['推荐', '相似商品'])

  // After a look at another page, the offers load again, but not the product itself.
  const countProductRequests = async () => (await sandbox.requests(calls.product)).length
  // The new address has loaded the lists again, but the number of product requests is still that
  // of the opening.
  expect(await countProductRequests()).toBe(2)
  const countOfferRequests = async () => (await sandbox.requests(calls.belt)).length
  // Noted before leaving the page, since the number of earlier requests for offers doesn't matter
  // here.
  const offersBefore = await countOfferRequests()
  await openPage(page, 'AboutUs')
  await page.goBack()
  await expect.poll(countOfferRequests).toBeGreaterThan(offersBefore)
  // A product request that follows the offers late would arrive during this pause.
  await page.waitForTimeout(1000)
  expect(await countProductRequests()).toBe(2)
})

test('the product page requests reviews, store and live once when it opens and once at each return', async ({
  page,
  sandbox,
}) => {
  const reviews = '/social-web/frontapi/productcommentlist/product/comment/list'
  const others = [
    '/social-web/frontapi/productcommentlist/product/comment/info/get',
    '/social-web/frontapi/product/consult/permissions/get',
    '/membra-web/frontapi/store/home/info/get',
    '/live-web/frontapi/productdetail/store/live/get',
  ]
  const countRequests = async () => Promise.all(others.map(async (path) => (await sandbox.requests(path)).length))
  // The first request for reviews fails. The review can be visible below only if the page asks a
  // second time.
  await sandbox.planResponse({ path: reviews, reply: failedResponse })
  await openProduct(page)
  const review = pageNamed(page, 'ProductDetail').locator('.comment-box__review').first()
  await expect(review).toBeVisible()
  // The failed reviews must not make the page load its other parts again.
  expect(await countRequests()).toEqual([1, 1, 1, 1])
  const recommended = await sandbox.requests('/search/frontapi/recommend/mp/list')
  expect(
    recommended.filter(({ query }) => 'merchantId' in query),
    'for a block that is not there',
  ).toEqual([])

  await openPage(page, 'AboutUs')
  await sandbox.planResponse({ path: reviews, reply: failedResponse })
  await page.goBack()
  await expect.poll(countRequests).toEqual([2, 2, 2, 2])
  // Two requests belong to the opening, the failed one and its repetition. The third is the one at
  // the return, which fails as well, yet the review stays on the page.
  await expect.poll(async () => (await sandbox.requests(reviews)).length).toBe(3)
  await expect(review).toBeVisible()
})

test('after a new delivery address in the checkout, the product page loads the prices there once', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openProduct(page)
  const countProductRequests = async () => (await sandbox.requests(calls.product)).length
  await expect.poll(countProductRequests).toBe(2) // the product is requested at the start, and again when the page is first shown
  const sheet = page.getByRole('dialog', { name: '选择商品规格' })
  await page.getByRole('button', { name: '立即购买' }).tap()
  await sheet.getByRole('button', { name: '立即购买' }).tap()
  await pageNamed(page, 'OrderConfirm').getByText('世纪大道100号12楼').tap()
  await pageNamed(page, 'MyAddress').getByText('文二路391号西湖花园').tap()
  const readRegionCode = () => page.evaluate(() => window.$utils.minCache.get('location')?.regionCode)
  // The step back has to wait until the new region is stored, since the product page takes its
  // prices from there.
  await expect.poll(readRegionCode).toBe('330106')

  // Counted while the checkout is still in front, so a product request caused by the return would
  // raise the number.
  const before = await countProductRequests()
  await page.goBack()
  const paths = [
    calls.belt,
    '/social-web/frontapi/searchresult/mp/polymerization',
    '/back-product-web/frontapi/product/salearea/get',
    '/live-web/frontapi/productdetail/store/live/get',
  ]
  // Counts the requests for the new region alone, path by path. Those from the opening carry
  // another code and are left out.
  const countAreaRequests = async () => {
    const requests = await Promise.all(paths.map(sandbox.requests))
    return requests.map((some) => some.filter(({ query }) => query.areaCode === '330106').length)
  }
  await expect.poll(countAreaRequests).toEqual([1, 1, 1, 1])
  await expect(pageNamed(page, 'ProductDetail').getByText('文二路391号西湖花园')).toBeVisible()
  await page.waitForTimeout(1000)
  // Repeated after the pause, because the poll above stops at the first match and wouldn't see a
  // second round of requests.
  expect(await countAreaRequests()).toEqual([1, 1, 1, 1])
  expect(await countProductRequests()).toBe(before)
})

test('the prices for a delivery address that was chosen offline load when the network returns', async ({
  page,
  context,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await openProduct(page, 1101030400)
  await pageNamed(page, 'ProductDetail').getByText('送至').first().tap()
  const address = page.getByText('文二路391号西湖花园')
  // The list of addresses must have loaded before the network goes, or there would be nothing to
  // tap.
  await address.waitFor()
  await context.setOffline(true)
  await address.tap()
  // The message shows that the choice was made without a network, before the connection is
  // restored.
  await expect(page.getByText('网络不给力，请稍后再试')).toBeVisible()
  await context.setOffline(false)
  const requestedAreaCodes = async () =>
    (await sandbox.requests('/social-web/frontapi/searchresult/mp/pricestock/list'))
      .filter(({ query }) => String(query.ids) === '1101030400')
      .map(({ query }) => query.areaCode)
  // No tap follows the return of the network, so the page must request the price for the new
  // region on its own.
  await expect.poll(requestedAreaCodes).toContain('330106')
})
