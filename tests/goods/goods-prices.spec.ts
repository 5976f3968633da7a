/*
 * Checks that goods get their own prices, and keep their place and height, when prices come late,
 * out of order or not at all. The tests mock the page's modules, the goods and the prices, and
 * derive the prices from the product numbers, so that a price on the wrong tile is noticed.
 * Several of them hold the prices back, wait some frames until the tiles are placed, measure them,
 * let the prices through and measure again. The last two tests pull the home page and scroll it
 * quickly.
 */
import type { Page } from '@playwright/test'
import { emojiPictureUrl } from '../../sandbox/pictures/picture-urls'
import { drag, expect, openHome, test } from '../shopper'

/**
 * These settings turn on every part of a tile that the tests look at. Some tests copy them and
 * change the style or the button.
 */
const waterfall = {
  style: 1,
  lineNum: 2,
  displayStyle: 2,
  goodsStyle: 1,
  showName: true,
  showBuyPoint: true,
  showHermesLabel: true,
  showPrice: true,
  showLinePrice: true,
  showSellOut: true,
  showBuyButton: true,
  buyButtonStyle: 'add-cart',
}

/**
 * Numbers of the goods, in the order of the list. Their names and selling points differ in length, so that the tiles
 * differ in height.
 */
const numbers = Array.from({ length: 24 }, (_, index) => index + 1)
/**
 * Multiples of 3 have a long name and multiples of 4 have a selling point, so number 12 has both
 * and number 1 has neither.
 */
const goods = numbers.map((mpId) => ({
  mpId,
  mpName: `第${mpId}号好物${mpId % 3 ? '' : ' 产地直发 新鲜到家 家庭分享装'}`,
  sellingPoints: mpId % 4 ? [] : ['当季'],
  picUrl: emojiPictureUrl(mpId > 12 ? '🥭' : '🍓'),
  salePriceWithTax: 777, // differs from the price in the shopper's region
}))

/**
 * Of the 24 goods, numbers 7, 14 and 21 are sold out, and numbers 5, 10, 15 and 20 have a
 * promotion. None has both, so the two labels can be told apart.
 */
const isSoldOut = (mpId: number) => mpId % 7 === 0
const hasPromotion = (mpId: number) => mpId % 5 === 0
/**
 * The price follows from the number: product 13 costs 113. None of the 24 goods costs 777, so the
 * price from the list of goods can't pass for the right one.
 */
const makePriceRow = (mpId: number) => ({
  mpId,
  salePriceWithTax: 100 + mpId,
  marketPrice: 300,
  stockNum: isSoldOut(mpId) ? 0 : 9,
  canAddCart: !isSoldOut(mpId),
  optionTagList: hasPromotion(mpId) ? [{ tagName: '满99减10' }] : [],
})

/**
 * Holds back the responses with prices. Returns a function that lets the response for one page of the list through,
 * with its goods in reverse order.
 */
async function holdPrices(page: Page) {
  // Maps the number of a page of the list to the function that answers its request for prices. A
  // later request for the same page takes the place of the earlier one.
  const heldResponses = new Map<number, () => Promise<void>>()
  await page.route('**/mp/pricestock/list*', (route) => {
    const ids = new URL(route.request().url()).searchParams.getAll('ids').map(Number)
    // The first id tells the page, since a page has 12 goods: 1 / 12 is rounded up to 1, and 13 /
    // 12 to 2. The prices go out in reverse, so an app that matched them by place instead of by
    // number would give product 1 the price of product 12.
    heldResponses.set(Math.ceil(ids[0] / 12), () =>
      route.fulfill({ json: { code: '0', data: ids.toReversed().map(makePriceRow) } }),
    )
  })
  // Waits for the request first, so the caller needn't know whether the app has already asked for
  // these prices.
  return async (pageNo: number) => {
    await expect.poll(() => heldResponses.has(pageNo)).toBe(true)
    await heldResponses.get(pageNo)!()
  }
}

/**
 * Records the positions of the visible tiles in every frame. Returns a function that lists the tiles which have moved.
 */
async function recordTileMoves(page: Page) {
  // The handle keeps the map in the page, where the loop goes on filling it after this call has
  // returned.
  const positions = await page.evaluateHandle(() => {
    const positions = new Map<string, Set<string>>()
    const recordPositions = () => {
      for (const item of document.querySelectorAll('[role=listitem][aria-posinset]')) {
        const box = item.querySelector('.goods-tile')?.getBoundingClientRect()
        // Skips items that have no tile yet, have no height or are outside the screen, since the
        // shopper can't see those move.
        if (!box?.height || box.bottom < 0 || box.top > innerHeight) continue
        // The place in the list is the key, not the element, so a tile that is drawn again in
        // another element still counts as the same one.
        const number = item.ariaPosInSet!
        // Whole pixels hide tiny differences: 10.2, 99.8 and 250 become '10,100,250'. A tile that
        // stays where it is adds the same text in each frame, so its set keeps one entry.
        const position = [box.left, box.top, box.height].map(Math.round).join()
        positions.set(number, (positions.get(number) ?? new Set<string>()).add(position))
      }
      requestAnimationFrame(recordPositions)
    }
    recordPositions()
    return positions
  })
  return async () => {
    await waitForFrames(page)
    // Maps and sets are turned into plain arrays and objects, which can be passed from the page to
    // the test.
    const seen = await positions.evaluate((places) => [...places].map(([number, all]) => ({ number, at: [...all] })))
    // Without this check, an empty record would look as if nothing had moved.
    expect(seen.length).toBeGreaterThan(3)
    return seen.filter(({ at }) => at.length > 1)
  }
}

/** Waits for 20 frames, in which the list measures and places its tiles even on a slow machine. */
const waitForFrames = (page: Page) =>
  page.evaluate(async () => {
    for (let frame = 0; frame < 20; frame++) await new Promise(requestAnimationFrame)
  })

test('prices that come late and out of order land on their own goods, and nothing jumps', async ({ page, sandbox }) => {
  const planData = (path: string, data: object) => sandbox.planResponse({ path, reply: { code: '0', data } })
  const module = { id: 9001, pageId: 900, templateCode: 'goods', templateVariable: waterfall }
  // This matches just the page with id 900, which the test opens below.
  await page.route(/cms\/page\/release\/get.*\bid=900\b/, (route) =>
    route.fulfill({ json: { code: '0', data: { moduleList: [module] } } }),
  )
  // The responses are planned in the order in which the list asks for its pages: goods 1 to 12,
  // then 13 to 24.
  for (const listObj of [goods.slice(0, 12), goods.slice(12)])
    await planData('/api/frontapi/cms/module/product/list', { listObj, totalPage: 2 })
  // The prices must be held before the page opens, or the first ones would arrive at once.
  const sendPricesOf = await holdPrices(page)

  const tile = (number: number) => page.locator(`[role=listitem][aria-posinset="${number}"] .goods-tile`)
  const scrollTo = async (number: number) => {
    // The tile must be in the document, or about to appear there. That is why the loops below go
    // from each number to the next one instead of jumping.
    await tile(number).evaluate((tile) => tile.scrollIntoView({ block: 'center' }))
    await expect(tile(number)).toContainText(`第${number}号`)
  }

  // The goods of both pages appear before their prices have arrived.
  const picture = page.waitForResponse((response) => response.url().includes(goods[0].picUrl) && response.ok())
  await page.goto('/#/pages/example/marketing?type=2&id=900')
  await picture
  // Going on to number 13 makes the list load its second page. Neither a price nor the 777 from
  // the list of goods may be seen on the way.
  for (const number of numbers.slice(0, 13)) {
    await scrollTo(number)
    await expect(tile(number)).not.toContainText(/¥|777/)
  }
  // Numbers 12 and 13 belong to different pages of the list. With both on the screen, the test can
  // see that each response reaches its own goods.
  await expect(tile(12)).toBeInViewport()
  await waitForFrames(page)
  // Recording starts after the tiles have settled, because their first placing would count as a
  // move.
  const movedTiles = await recordTileMoves(page)

  // The second page gets its prices first. Number 13 then shows ¥113.00 while number 12 still has
  // none.
  await sendPricesOf(2)
  await expect(tile(13)).toContainText('¥113.00')
  await expect(tile(12)).not.toContainText('¥')
  await sendPricesOf(1)
  await expect(tile(12)).toContainText('¥112.00')
  expect(await movedTiles()).toEqual([])

  // Tiles also have their prices if they were off the screen when the prices arrived.
  for (const number of [...numbers.slice(12), ...numbers.toReversed()]) {
    await scrollTo(number)
    await expect(tile(number)).toContainText(`¥${100 + number}.00`)
    // The condition becomes the expected number of labels: 1 for number 15, which has a promotion,
    // and 0 for number 16.
    await expect(tile(number).getByText('满99减10')).toHaveCount(Number(hasPromotion(number)))
    await expect(tile(number).getByText('已售罄')).toHaveCount(Number(isSoldOut(number)))
  }
})

test('goods in rows and in sideways lists show all their prices, and don’t move when these load late', async ({
  page,
}) => {
  // Both modules show the same two goods, in different styles, which makes the four tiles expected
  // below.
  const moduleList = [3, 2].map((style) => ({
    id: 9000 + style,
    pageId: 900,
    templateCode: 'goods',
    templateVariable: { ...waterfall, style },
  }))
  const mockData = (url: RegExp | string, data: object) =>
    page.route(url, (route) => route.fulfill({ json: { code: '0', data } }))
  await mockData(/cms\/page\/release\/get.*\bid=900\b/, { moduleList })
  const listObj = [goods[0], { ...goods[1], storeType: 2, storeTypeStr: '直营' }]
  await mockData('**/cms/module/product/list*', { listObj, totalPage: 1 })
  let respond = () => {}
  // Calling respond settles this promise once and for all, so it frees the waiting requests for
  // prices of both modules as well as later ones.
  const arePricesFree = new Promise<void>((resolve) => (respond = resolve))
  await page.route('**/mp/pricestock/list*', async (route) => {
    await arePricesFree
    const data = [1, 2].map((mpId) => ({
      ...makePriceRow(mpId),
      memberPrice: 95,
      optionTagList: [{ tagName: '满99减10' }],
    }))
    await route.fulfill({ json: { code: '0', data } })
  })
  await page.goto('/#/pages/example/marketing?type=2&id=900')
  const tiles = page.locator('.goods-tile').filter({ hasText: /第[12]号/ })
  await expect(tiles).toHaveCount(4)
  // The tiles must be in their final place before they are measured, or their first placing would
  // look like a move.
  await waitForFrames(page)
  const tilePositions = () =>
    tiles.evaluateAll((tiles) =>
      tiles.map((tile) => {
        const { left, top, height } = tile.getBoundingClientRect()
        return [left, top, height].map(Math.round)
      }),
    )
  const before = await tilePositions()
  respond()
  // The full ratio means that a price which is partly cut off by its tile fails too. The first
  // pattern fits the prices of both goods, ¥101.00 and ¥102.00.
  for (const tile of await tiles.all())
    for (const price of [/^¥10[12]\.00$/, /^¥95\.00/, '会员价', '¥300.00'])
      await expect(tile.getByText(price).last()).toBeInViewport({ ratio: 1 })
  expect(await tilePositions()).toEqual(before)
})

/**
 * Each case adds its settings to the module and its prices to the row of product 3. Long amounts
 * and points with cash need the most room, so they are the likeliest to make a tile grow.
 */
const late: [what: string, address: string, settings: object, price: object][] = [
  [
    'long prices beside a button with words',
    '/#/pages/example/marketing?type=2&id=900',
    { style: 2, showSalesNum: true, buyButtonStyle: '1', buyButtonText: '立即购买' },
    { salePriceWithTax: 1299, marketPrice: 1599, memberPrice: 1199 },
  ],
  ['points and cash', '/#/integral-mall', { style: 3 }, { pointPriceVO: { point: 12000, amount: 199.9 } }],
]
for (const [what, address, settings, price] of late)
  test(`goods keep their height when ${what} load late`, async ({ page }) => {
    const module = { id: 9000, templateCode: 'goods', templateVariable: { ...waterfall, ...settings } }
    let respond = () => {}
    const released = new Promise<void>((resolve) => (respond = resolve))
    const responses = {
      '**/cms/page/release/get*': { moduleList: [module] },
      '**/cms/module/product/list*': { listObj: [{ ...goods[2], sellingPoints: ['当季'] }], totalPage: 1 },
      '**/mp/pricestock/list*': [{ ...makePriceRow(3), ...price }],
    }
    for (const [path, data] of Object.entries(responses))
      await page.route(path, async (route) => {
        // Of the three replies, the prices alone are an array, so they wait for respond while the
        // module and the goods arrive at once.
        if (Array.isArray(data)) await released
        await route.fulfill({ json: { code: '0', data } })
      })
    await page.goto(address)
    const tile = page.locator('.goods-tile').filter({ hasText: '第3号' })
    await expect(tile).toBeVisible()
    await waitForFrames(page)
    const tileHeight = () => tile.evaluate((tile) => tile.getBoundingClientRect().height)
    const before = await tileHeight()
    respond()
    // Waits for the old price of the first case or the points of the second, so that the height
    // isn't measured before the prices are there.
    await expect(tile).toContainText(/1599|12000/)
    // With no decimal places, the heights may differ by less than half a pixel.
    expect(await tileHeight()).toBeCloseTo(before, 0)
  })

test('pulling the home page keeps the old goods if the new prices fail to load', async ({ page }) => {
  const module = { id: 9001, pageId: 900, templateCode: 'goods', templateVariable: waterfall }
  // The reply is made anew for each request, so the changes to listObj and isRefused below take
  // effect without another route.
  const mockResponse = (url: RegExp | string, reply: () => object) =>
    page.route(url, (route) => route.fulfill({ json: reply() }))
  let listObj = goods.slice(0, 4)
  let isRefused = false
  await mockResponse(/cms\/page\/release\/get.*\btype=1\b/, () => ({ code: '0', data: { moduleList: [module] } }))
  await mockResponse('**/cms/module/product/list*', () => ({ code: '0', data: { listObj, totalPage: 1 } }))
  await mockResponse('**/mp/pricestock/list*', () =>
    isRefused ? { code: '1', message: '系统繁忙' } : { code: '0', data: listObj.map(({ mpId }) => makePriceRow(mpId)) },
  )
  // A list of patterns checks the number of tiles and their order as well as each text, so old
  // goods that stay beside the new ones fail.
  const expectGoods = (shown: number[]) =>
    expect(page.locator('.goods-tile')).toHaveText(
      shown.map((number) => new RegExp(`第${number}号.*¥${100 + number}\\.00`)),
    )
  async function pullToRefresh() {
    // The wait starts before the drag, as the response could otherwise arrive unnoticed.
    const prices = page.waitForResponse('**/mp/pricestock/list*')
    await drag(page, [200, 330], [200, 630])
    await prices
    await waitForFrames(page)
    // The message of a refusal must be gone, since it blocks touches.
    await expect(page.locator('.pull-spinner, .kit-toast')).toHaveCount(0)
  }

  await openHome(page)
  await expectGoods([1, 2, 3, 4])

  // Collects the number of tiles in every frame, so that even a list which is empty for a moment
  // leaves a trace.
  const tileCounts = await page.evaluateHandle(() => {
    const counts = new Set<number>()
    const recordTileCount = () => {
      counts.add(document.querySelectorAll('.goods-tile').length)
      requestAnimationFrame(recordTileCount)
    }
    recordTileCount()
    return counts
  })
  // The server now offers goods 5 to 8 but refuses their prices. The page must keep goods 1 to 4
  // with their prices, and not show the new goods without any.
  listObj = goods.slice(4, 8)
  isRefused = true
  await pullToRefresh()
  await expectGoods([1, 2, 3, 4])
  // A single count of 4 shows that the list was neither emptied nor doubled during the failed
  // refresh.
  expect(await tileCounts.evaluate((counts) => [...counts])).toEqual([4])

  isRefused = false
  await pullToRefresh()
  await expectGoods([5, 6, 7, 8])
})

test('goods show only picture and name while they scroll by quickly, and don’t move when the rest appears', async ({
  page,
}) => {
  const module = { id: 9001, pageId: 900, templateCode: 'goods', templateVariable: waterfall }
  // The 24 goods repeat with new numbers. Product 25 is named like product 1 but costs ¥125.00, so
  // tiles are found by their number and not by their name.
  const listObj = Array.from({ length: 500 }, (_, index) => ({ ...goods[index % 24], mpId: index + 1 }))
  const mockData = (url: RegExp | string, data: object) =>
    page.route(url, (route) => route.fulfill({ json: { code: '0', data } }))
  await mockData(/cms\/page\/release\/get.*\btype=1\b/, { moduleList: [module] })
  await mockData('**/cms/module/product/list*', { listObj, totalPage: 1 })
  await mockData(
    '**/mp/pricestock/list*',
    listObj.map(({ mpId }) => makePriceRow(mpId)),
  )
  await openHome(page)
  // Larger text changes the height of the tiles, and the placeholders must follow. The style is
  // added before anything is measured.
  await page.addStyleTag({ content: 'html { -webkit-text-size-adjust: 130% !important }' })
  await expect(page.getByText('¥101.00')).toBeVisible()
  const phone = await page.context().newCDPSession(page)
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 })

  // The scrolling and the measuring happen in one call. With a call for each step, the list could
  // finish its tiles between the steps, and no placeholders would be left to measure.
  const skeletons = await page.locator('.page__scroller').evaluate(async (scroller) => {
    for (let frame = 0; frame < 40; frame++) {
      scroller.scrollTop += 1200
      await new Promise(requestAnimationFrame)
    }
    // Waits for two frames, as when a finger stops the scrolling.
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
    // Placeholders outside the screen are left out. The boxes become plain objects, so that their
    // numbers reach the test.
    return [...scroller.querySelectorAll('.goods-skeleton')]
      .map((skeleton) => ({
        number: Number(skeleton.parentElement!.ariaPosInSet),
        name: skeleton.textContent,
        box: skeleton.getBoundingClientRect().toJSON() as DOMRect,
      }))
      .filter(({ box }) => box.bottom > 0 && box.top < innerHeight)
  })
  // If no placeholder was on the screen, the loop below would check nothing.
  expect(skeletons).not.toEqual([])

  for (const { number, name, box } of skeletons) {
    const tile = page.locator(`[aria-posinset="${number}"] .goods-tile`)
    expect(name).toBe(listObj[number - 1].mpName)
    await expect(tile).toContainText(`¥${100 + number}.00`)
    const { x, y, height } = (await tile.boundingBox())!
    // Takes the largest difference in place or height. Moves of 0.2, 0.4 and -0.6 px give 0.6,
    // which passes, while a shift by a full pixel fails.
    expect(Math.max(...[x - box.x, y - box.y, height - box.height].map(Math.abs))).toBeLessThan(1)
  }
  // Of the 500 goods, just those near the screen may be in the document, even after the long
  // scroll.
  expect(await page.getByRole('listitem').count()).toBeLessThan(40)
})
