/*
 * Drives the product search in a browser, and checks both what the shopper sees and which searches
 * were sent. The lookup helpers stay within the uppermost results page, so goods on a page beneath
 * it don't count. Stories shape responses in two ways: the sandbox sends planned ones, while
 * routes on the page delay or rewrite others. Either must be set up before the step that sends the
 * request. Afterwards, the sandbox's log gives the story's own requests, oldest first.
 */
import type { Page } from '@playwright/test'
import { loadSharp } from '../../sandbox/pictures/paint'
import { failedResponse, drag, expect, openHome, pageNamed, namesOfOpenPages, test, topPageName } from '../shopper'

const search = '/search/frontapi/search/list'

/** Returns the page of search results that is on top, since other such pages may lie beneath it. */
const resultsPage = (page: Page) => pageNamed(page, 'SearchResult')
const productNames = (page: Page) => resultsPage(page).locator('.goods-info__name')
/**
 * Takes the first number after ¥ in each tile, so "¥ 12.50" becomes 12.5. A tile without a price
 * gives NaN, which lets stories wait for prices that load later than the goods.
 */
const readPrices = async (page: Page) =>
  (await resultsPage(page).locator('.goods-tile').allInnerTexts()).map((text) => Number(/¥\s*([\d.]+)/.exec(text)?.[1]))

/** Taps the search bar beside the search words in it. */
const tapSearchBar = (page: Page) =>
  resultsPage(page)
    .locator('.searchbar__box')
    .tap({ position: { x: 200, y: 10 } })

/**
 * Encodes the keyword, since a character such as % or & would otherwise change the query: "100%棉"
 * becomes "100%25%E6%A3%89".
 */
const openResults = (page: Page, keyword: string) =>
  page.goto(`/#/pages/search/result?keyword=${encodeURIComponent(keyword)}`)

test('search results can be filtered and sorted, and keep their place after a look at a product', async ({
  page,
  sandbox,
}) => {
  await page.goto('/#/search')
  const bar = pageNamed(page, 'Search').locator('input')
  await bar.fill('草')
  await page.getByRole('button', { name: '草莓', exact: true }).tap()
  await expect(productNames(page).first()).toContainText('草莓')
  // The results have taken the place of the search page, so only the home page lies beneath them.
  expect(await namesOfOpenPages(page)).toEqual(['Index', 'SearchResult'])

  await tapSearchBar(page)
  await expect(bar).toHaveValue('草莓')
  await bar.fill('鲜')
  await bar.press('Enter')
  await resultsPage(page).getByRole('button', { name: '筛选' }).tap()
  const panel = page.getByRole('dialog', { name: '筛选' })
  await panel.getByRole('checkbox', { name: '山野集' }).tap()
  // The limits are typed the wrong way round, 100 as the lowest price and 10.5 as the highest. The
  // app must swap them, so the field for the lowest price shows 10.5 later.
  await panel.getByPlaceholder('最低价').fill('100')
  await panel.getByPlaceholder('最高价').fill('10.5')
  await panel.getByRole('button', { name: '确定' }).tap()
  await expect(productNames(page).first()).toContainText('山野集')

  // The shopper has closed the filter without applying the changes. They are still there when the filter opens again.
  const brand = panel.getByRole('checkbox', { name: /^(?!山野集)/ }).first()
  await resultsPage(page).getByRole('button', { name: '已筛选' }).tap()
  await expect(panel.getByPlaceholder('最低价')).toHaveValue('10.5')
  await brand.tap()
  await page.goBack()
  // A name given as a string also matches part of a longer name, so this finds the button even
  // while it is called 已筛选.
  await resultsPage(page).getByRole('button', { name: '筛选' }).tap()
  await expect(brand).toBeChecked()
  await brand.tap()
  await page.goBack()

  await resultsPage(page).getByRole('button', { name: '综合' }).tap()
  await page.getByRole('button', { name: '价格从低到高' }).tap()
  await expect(resultsPage(page).getByRole('button', { name: '价格升序' })).toBeVisible()
  // Polls, since the sorted goods arrive some time after the button has changed its name. NaN
  // fails both comparisons, so this also waits for missing prices.
  await expect.poll(async () => (await readPrices(page)).every((price) => price >= 10.5 && price <= 100)).toBe(true)
  const shown = await readPrices(page)
  // `toSorted` sorts a copy. With `sort`, `shown` itself would be reordered, and the comparison
  // would always succeed.
  expect(shown).toEqual(shown.toSorted((a, b) => a - b))

  const last = productNames(page).last()
  await last.scrollIntoViewIfNeeded()
  // Lets the scrolling settle before the position and the number of requests are noted, since both
  // must be the same after the return.
  await page.waitForTimeout(500)
  const [text, box] = [await last.innerText(), await last.boundingBox()]
  const requestCount = (await sandbox.requests(search)).length
  await last.tap()
  await expect.poll(() => topPageName(page)).toBe('ProductDetail')
  await page.goBack()
  const same = productNames(page).filter({ hasText: text })
  await expect(same).toBeInViewport()
  // With 0 digits, `toBeCloseTo` accepts a difference of less than half a pixel.
  expect((await same.boundingBox())!.y).toBeCloseTo(box!.y, 0)
  // No further search was sent, so the goods were kept and not loaded again on the return.
  expect(await sandbox.requests(search)).toHaveLength(requestCount)

  await tapSearchBar(page)
  await expect(bar).toHaveValue('鲜')
})

test('after quick changes on a slow network, only the last search’s goods appear, each once and with its price', async ({
  page,
}) => {
  let wait = 7
  // Delays the responses, so that they arrive in any order.
  await page.route(/search\/list|pricestock/, async (route) => {
    // Gives delays that look random but are the same in each run: 7 becomes 259 % 101 = 57, then
    // 89, then 61, which means 570, 890 and 610 ms. Thus the third of three requests sent together
    // overtakes the second. As 101 is prime, the value never becomes 0.
    wait = (wait * 37) % 101
    await new Promise((resolve) => setTimeout(resolve, wait * 10))
    // Ignores a failure to continue, such as for a request that has ended while it was held back.
    await route.continue().catch(() => {})
  })
  await openResults(page, '鞋')
  const menuButton = (name: string) => resultsPage(page).getByRole('button', { name, exact: true })
  await menuButton('销量').tap()
  await resultsPage(page).getByRole('tab', { name: 'B2C' }).tap()
  await menuButton('店铺').tap()
  await menuButton('商品').tap()
  await menuButton('销量').tap()
  await resultsPage(page).getByRole('tab', { name: 'O2O' }).tap()
  await resultsPage(page).getByRole('tab', { name: '推荐' }).tap()
  await menuButton('综合').tap()
  await page.getByRole('button', { name: '价格从低到高' }).tap()

  // Must come first, since the checks below would all succeed with an empty list.
  await expect(productNames(page)).not.toHaveCount(0)
  await expect.poll(async () => (await readPrices(page)).some(Number.isNaN)).toBe(false)
  const shown = await readPrices(page)
  expect(shown).toEqual(shown.toSorted((a, b) => a - b))
  const all = await productNames(page).allInnerTexts()
  // A set drops repeated names, so its size is smaller if goods of an outdated search or a
  // repeated page were added twice.
  expect(new Set(all).size).toBe(all.length)
})

test('a sort order that is chosen before the first goods have loaded is kept', async ({ page, sandbox }) => {
  // Only the first search is slow. The tap below therefore comes before its goods, and its
  // response may arrive after that of the sorted search.
  await sandbox.planResponse({ path: search, times: 1, delay: 1500 })
  await openResults(page, '鞋')
  const bySales = resultsPage(page).getByRole('button', { name: '销量', exact: true })
  await bySales.tap()
  await expect(bySales).toHaveAttribute('aria-pressed', 'true')
  await expect(productNames(page).first()).toBeVisible()
  // Leaves time for a late search with the former order, which would then be the last one in the
  // log.
  await page.waitForTimeout(500)
  const sortTypes = (await sandbox.requests(search)).map(({ query }) => query.sortType)
  expect(sortTypes.at(-1)).toBe('volume4sale_desc')
})

test('after a look at the stores, goods return to the usual sort order', async ({ page, sandbox }) => {
  // The stores offer a single sort order of their own, whose name then appears on the sort button.
  // This shows when the app has switched between the orders of stores and goods.
  const sortByList = [{ sortTypeCode: '27', sortTypeShort: '离我最近', sortTypeDesc: '离我最近' }]
  const reply = { code: '0', data: { dataList: [], sortByList } }
  await sandbox.planResponse({ path: '/search/frontapi/store/list', times: 9, reply })
  await openResults(page, '鞋')
  const menuButton = (name: string) => resultsPage(page).getByRole('button', { name, exact: true })
  await resultsPage(page).getByRole('tab', { name: 'B2C' }).tap()
  await menuButton('店铺').tap()
  await expect(menuButton('离我最近')).toBeVisible()
  await menuButton('商品').tap()
  await expect(menuButton('综合')).toBeVisible()
  // Visits the stores a second time, to leave them by a tab instead of the 商品 button. Both ways
  // back must restore the order.
  await menuButton('店铺').tap()
  await expect(menuButton('离我最近')).toBeVisible()
  await resultsPage(page).getByRole('tab', { name: '推荐' }).tap()
  await expect(menuButton('综合')).toBeVisible()
  await expect(productNames(page).first()).toBeVisible()
  const sortTypes = (await sandbox.requests(search)).map(({ query }) => query.sortType)
  // Compares sets, since the number of searches doesn't matter. If a search for goods took over 27
  // from the stores, the set would have a second element.
  expect(new Set(sortTypes)).toEqual(new Set(['10']))
})

test('a tap on goods works even if a floating button has just moved away from them', async ({ page }) => {
  await openResults(page, '水果')
  await expect(resultsPage(page).getByRole('button', { name: '加入购物车' }).nth(3)).toBeVisible()
  await page.waitForTimeout(1000) // waits until the floating button has moved away from these goods
  // Runs within the page, because the click must follow the button's move at once. A tap sent from
  // the test would arrive too late.
  await page.getByRole('button', { name: '购物车', exact: true }).evaluate((button) => {
    const centreOfButton = () => {
      const { left, top, width, height } = button.getBoundingClientRect()
      return [left + width / 2, top + height / 2] as const
    }
    // Holds the centre of the button before its latest move, which is where a finger aimed at the
    // goods would land.
    let left = centreOfButton()
    new MutationObserver((_, observer) => {
      // Ends the running animations, so that the button is measured at its new place and no longer
      // covers the old one in `elementFromPoint`.
      for (const move of button.getAnimations()) move.finish()
      const [clientX, clientY] = left
      left = centreOfButton()
      const beneath = document.elementFromPoint(clientX, clientY)!.closest('[aria-label=加入购物车]')
      // If no product's cart button lies at the old place, the observer keeps waiting for the next
      // move. After a hit it disconnects, so there is only one click.
      if (!beneath) return
      observer.disconnect()
      beneath.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, clientX, clientY }))
    }).observe(button, { attributeFilter: ['style'] })
  })
  const scroller = resultsPage(page).locator('.page__scroller')
  // Scrolls on in steps of 50 px until a move of the floating button uncovers a product's cart
  // button and the click opens the dialog.
  await expect(async () => {
    await scroller.evaluate((scroller) => scroller.scrollBy(0, 50))
    await expect(page.getByRole('dialog', { name: '选择商品规格' })).toBeVisible({ timeout: 1000 })
  }).toPass()
  expect(await topPageName(page)).toBe('SearchResult')
})

test('the floating cart button covers no product’s cart button, even after the keyboard has closed', async ({
  page,
}) => {
  await openResults(page, '草莓')
  const round = resultsPage(page).getByRole('button', { name: '购物车', exact: true })
  await expect(resultsPage(page).getByRole('button', { name: '加入购物车' }).first()).toBeVisible()
  const countHiddenButtons = () =>
    round.evaluate((round) => {
      const cart = round.getBoundingClientRect()
      // A button counts as hidden if its centre lies within the rectangle of the round button.
      // With a round button 50 px wide whose centre is at x = 325, a centre at 340 is hidden (15 <
      // 25), and one at 355 is not (30 > 25), whatever its height.
      const isHidden = ({ left, top, width, height }: DOMRect) =>
        Math.abs(left + width / 2 - cart.left - cart.width / 2) < cart.width / 2 &&
        Math.abs(top + height / 2 - cart.top - cart.height / 2) < cart.height / 2
      const buttons = [...document.querySelectorAll('[data-page=SearchResult] [aria-label=加入购物车]')]
      return buttons.filter((button) => isHidden(button.getBoundingClientRect())).length
    })
  // The window shrinks to 540 px, as with an open keyboard, and then grows again. Several heights
  // are tried, since the height decides which goods end up near the floating button.
  for (const height of [760, 800, 844, 880, 920]) {
    await page.setViewportSize({ width: 390, height: 540 })
    await page.waitForTimeout(600)
    await page.setViewportSize({ width: 390, height })
    await page.waitForTimeout(300)
    await expect.poll(countHiddenButtons, `in a window of ${height} px`).toBe(0)
  }
})

test('delivery fees, sort orders and the note that nothing was found stay when more results load', async ({ page }) => {
  const scrollToMoreResults = () =>
    expect(async () => {
      // The last product changes whenever more goods load, so each attempt scrolls to the one that
      // is last by then. `nth` counts from 0, so at least eleven goods must be there.
      await productNames(page).last().scrollIntoViewIfNeeded()
      await expect(productNames(page).nth(10)).toBeVisible({ timeout: 500 })
    }).toPass()
  // Suggested search words may come with any page of the results.
  await page.route(`**${search}?*`, async (route) => {
    const response = await (await route.fetch()).json()
    response.data.zeroRecommendResult ??= []
    // Only later pages of results bring a suggested word. The & in the pattern keeps page 10 from
    // being taken for page 1.
    response.data.hotwordsRecommended = route.request().url().includes('pageNum=1&') ? [] : ['进口水果']
    await route.fulfill({ json: response })
  })
  await openResults(page, '水果')
  await expect(productNames(page).first()).toBeVisible()
  await scrollToMoreResults()
  await expect(resultsPage(page)).toContainText(/配送费 ￥\d|免配送费/)
  await expect(resultsPage(page).getByRole('checkbox', { name: '进口水果' })).toBeVisible()
  // The sort menu must still offer its orders after a further page of results has arrived.
  await resultsPage(page).getByRole('button', { name: '综合' }).tap()
  await expect(page.getByRole('button', { name: '价格从低到高' })).toBeVisible()

  await openResults(page, '水果霸')
  await expect(resultsPage(page)).toContainText('抱歉，没有找到相关商品')
  await scrollToMoreResults()
  await expect(resultsPage(page)).toContainText('抱歉，没有找到相关商品')
})

test('the store above the results shows its delivery terms, unless they fail to load', async ({ page }) => {
  await page.route('**/store/home/info/get*', async (route) => {
    const response = await (await route.fetch()).json()
    await route.fulfill({ json: { ...response, data: { ...response.data, channelCode: '110003' } } })
  })
  // The route reads this variable at each request, so changing it later is enough to make the
  // service fail after the reload.
  let isDown = false
  await page.route('**/store/search/info/list*', (route) => {
    // The response repeats the id that the app asked for, so that the terms belong to the store on
    // the page.
    const id = new URL(route.request().url()).searchParams.getAll('storeIdList')[0]
    return route.fulfill({
      json: isDown ? failedResponse : { code: '0', data: [{ id, minPrice: 20, distributionPrice: 5 }] },
    })
  })
  await openResults(page, '苹果')
  const store = resultsPage(page).locator('.store-recommend')
  await expect(store).toContainText('起送价￥20')
  await expect(store).toContainText('配送费 ￥5')
  await expect(store).not.toContainText('超出配送范围')

  isDown = true
  await page.reload()
  // Waits for the store's other details first. Otherwise, the next check would succeed before the
  // store is shown at all.
  await expect(store).toContainText('人关注')
  await expect(store).not.toContainText(/超出配送范围|起送价|免配送费/)
})

test('late suggestions for an earlier text are ignored', async ({ page, sandbox }) => {
  await page.goto('/#/search')
  const bar = pageNamed(page, 'Search').locator('input')
  await sandbox.planResponse({ path: '/search/frontapi/suggest/list', delay: 1500 })
  // %E8%8D%89 is 草 in a URL. The wait begins before the typing, so that the response can't be
  // missed.
  const response = page.waitForResponse(/suggest.*keyword=%E8%8D%89/)
  await bar.fill('草')
  await bar.fill('牛')
  await expect(page.getByRole('button', { name: '牛排', exact: true })).toBeVisible()
  // Only once the late response has arrived does the absence of its suggestion prove anything.
  await response
  await expect(page.getByRole('button', { name: '草莓', exact: true })).toBeHidden()
})

test('a search that failed says so, and can be tried again', async ({ page, sandbox }) => {
  await sandbox.planResponse({ path: search, reply: failedResponse })
  await openResults(page, '100%棉')
  await expect(resultsPage(page)).toContainText('没有加载成功')
  await resultsPage(page).getByRole('button', { name: '重试' }).tap()
  await expect(resultsPage(page)).toContainText('抱歉，没有找到相关商品')
  await resultsPage(page).getByRole('checkbox', { name: '牛排' }).tap()
  await expect(productNames(page).first()).toContainText('牛排')
  // The first request in the log is the failed search. Its keyword must have arrived with the %
  // intact.
  const [{ query }] = await sandbox.requests(search)
  expect(query).toMatchObject({ keyword: '100%棉' })
})

test('a filter is removed if the next search no longer offers it, and all filters in another tab', async ({
  page,
  sandbox,
}) => {
  await openResults(page, '鞋')
  await expect(productNames(page).first()).toBeVisible()
  // Planned only after the first goods are visible, so that the failure hits the request of the
  // filter panel, which uses the same path, and not the first search.
  await sandbox.planResponse({ path: search, reply: failedResponse })
  await resultsPage(page).getByRole('button', { name: '筛选' }).tap()
  const panel = page.getByRole('dialog', { name: '筛选' })
  await panel.getByRole('button', { name: /点击重试/ }).tap()
  await panel.getByRole('checkbox', { name: '追风' }).tap()
  await panel.getByRole('button', { name: '确定' }).tap()
  // An array with one pattern also demands that there is exactly one product.
  await expect(productNames(page)).toHaveText([/追风/])
  await expect(panel).toBeHidden()
  await resultsPage(page).getByRole('checkbox', { name: '女包' }).tap()
  await expect(productNames(page).first()).toContainText('包')

  await resultsPage(page).getByRole('tab', { name: 'B2C' }).tap()
  const sentTabRequests = async () =>
    (await sandbox.requests(search)).filter(({ query }) => query.channelCode === '110001')
  await expect.poll(sentTabRequests).not.toHaveLength(0)
  await expect(productNames(page).first()).toContainText('包')
  const [{ query }, ...others] = await sentTabRequests()
  // The new tab must send a single search that already lacks the filters. A search with the old
  // filters, followed by a corrected one, would fail here.
  expect(others).toEqual([])
  expect(query).not.toHaveProperty('shoppingGuideJson')
})

test('an unknown barcode leads back, and one whose search has failed can be searched for again', async ({
  page,
  sandbox,
}) => {
  await page.goto('/#/pages/search/scan-result?id=123')
  await expect(page.getByRole('dialog')).toContainText('识别不到该商品！')
  await page.getByRole('button', { name: '确认' }).tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index'])

  await sandbox.planResponse({ path: search, reply: failedResponse })
  await page.goto('/#/pages/search/scan-result?id=6911010202008')
  await page.getByRole('button', { name: '重试' }).tap()
  await expect(page.getByText('热卖店铺')).toBeVisible()
})

test('moving the frame over a picture changes what is found', async ({ page, sandbox }) => {
  const paint = await loadSharp()
  // Ends the story here if the library for pictures is absent, so `paint` is certain to exist
  // below.
  test.skip(!paint, 'this machine can read no pictures')
  const makeHalf = (color: string, left: number) => `<rect x="${left}" width="400" height="1000" fill="${color}"/>`
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="1000">${makeHalf('#e02020', 0)}${makeHalf('#2060e0', 400)}</svg>`
  const buffer = await paint!(Buffer.from(svg)).png().toBuffer()
  // A PNG ends with its own end marker, so the appended zeros increase the size without changing
  // the picture.
  const heavy = Buffer.concat([buffer, Buffer.alloc(11e6)]) // the picture is larger than the search by picture accepts
  await openHome(page)
  const chooser = page.waitForEvent('filechooser')
  await page.getByLabel('拍照搜索').tap()
  await (await chooser).setFiles({ name: 'shoe-and-cup.png', mimeType: 'image/png', buffer: heavy })

  const found = pageNamed(page, 'SearchImgResult').locator('.goods-info__name')
  const frame = page.getByRole('group', { name: '搜索区域' })
  await expect(found.first()).toBeVisible()
  const { x, y, width } = (await frame.boundingBox())!
  // Pulls the upper right corner, 5 px inside the frame, to the left, so that only the left half
  // remains. With x = 20 and a width of 200, the finger moves from 215 to 115.
  await drag(page, [x + width - 5, y + 5], [x + width / 2 - 5, y + 5])
  await expect(found.first()).toContainText('红玫瑰')
  // Starts well inside the frame, which moves it instead of resizing it. In the same example, the
  // finger goes from 80 to 180, and the frame ends on the right half.
  await drag(page, [x + 60, y + 60], [x + width / 2 + 60, y + 60])
  await expect(found.filter({ hasText: '人字拖' })).toBeVisible()
  await expect(found.filter({ hasText: '红玫瑰' })).toBeHidden()
  const [{ body }] = (await sandbox.requests('/search/frontapi/searchImg/list')).filter(({ body }) => body.imgX !== 50)
  expect(body).toMatchObject({ imgY: 50, imgHeight: 500 })
})

test('a new delivery address repeats the search for its region', async ({ page, sandbox }) => {
  // Logs in before any page is open, so the app starts with this login.
  await sandbox.logIn(page, { mobile: '13800000000' })
  await openResults(page, '水果')
  await resultsPage(page).getByRole('tab', { name: 'O2O' }).tap()
  await resultsPage(page)
    .getByRole('button', { name: /配送至/ })
    .tap()
  await page.getByText('文二路391号西湖花园').tap()
  await expect(resultsPage(page)).toContainText('Lumeno鲜选·武林店')
  // Takes the latest search, as the earlier ones were sent before the address changed. The wait
  // for the store above ensures that the new results are there.
  const { query } = (await sandbox.requests(search)).at(-1)!
  expect(query).toMatchObject({ areaCode: '330106', channelCode: '110003' })
})
