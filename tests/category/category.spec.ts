/*
 * Checks the category pages against answers made up here: moving between categories, region
 * changes, ended sales, late or failed responses, and long menus. `openCategories` answers the
 * requests for the template and the top categories, while the tests route those for subcategories
 * and goods. These routes have to be registered before `openCategories`, since it loads the page.
 * Flags such as `isBroken` are read at each request, so a test can change the answers while it
 * runs.
 */
import type { Page, Route } from '@playwright/test'
import { failedResponse, drag, expect, openPage, test } from '../shopper'

const makeCategory = (id: number, name: string, children: object[] = []) => ({ id, name, children })
/**
 * Goods per subcategory. Those of category 1 add up to 4 + 12 + 0 + 5 = 21, the number that the
 * scrolling test expects.
 */
const goodsCounts = { 101: 4, 102: 12, 103: 0, 104: 5, 201: 3 }
const menu = [
  makeCategory(1, '厨房', [
    makeCategory(101, '锅具', [makeCategory(1011, '炒锅')]),
    makeCategory(102, '餐具', [makeCategory(1021, '碗盘')]),
    makeCategory(103, '酒具', [makeCategory(1031, '酒杯')]),
    makeCategory(104, '刀具', [makeCategory(1041, '菜刀')]),
  ]),
  makeCategory(2, '浴室', [makeCategory(201, '毛巾', [makeCategory(2011, '浴巾')])]),
  makeCategory(3, '卧室', [makeCategory(301, '床品', [makeCategory(3011, '枕头')]), makeCategory(302, '灯具')]),
]

const requestedIds = (route: Route) => new URL(route.request().url()).searchParams.get('navCategoryIds')!.split(',')
const respondWith = (route: Route, data: unknown) => route.fulfill({ json: { code: '0', data } })
/**
 * Picks top categories by id and keys them by id, so ['1'] gives one entry with the key 1. Ids
 * that aren't in the menu are left out rather than answered with an empty entry.
 */
const categoriesById = (ids: string[]) =>
  Object.fromEntries(menu.filter(({ id }) => ids.includes(String(id))).map((category) => [category.id, category]))

async function openCategories(page: Page, style: number, address = '/#/category', categories = menu) {
  const templateVariable = { style, showMenu: true, leftStyle: 1 }
  const moduleList = [{ id: 1, templateCode: 'platform-category', templateVariable }]
  await page.route(/cms\/page\/release\/get.*\btype=2[38]\b/, (route) => respondWith(route, { moduleList }))
  // The list carries only ids and names, so the page has to get the subcategories through
  // `searchCategory`.
  await page.route('**/category/first/list*', (route) =>
    respondWith(route, { categoryList: categories.map(({ id, name }) => ({ id, name })) }),
  )
  await page.goto(address)
}

const scrollBy = (page: Page, distance: number) =>
  page.locator('.page__scroller').evaluate(async (scroller, distance) => {
    scroller.scrollTop += distance
    // Waits three frames, so that the page can react to the new position before the caller looks
    // at it.
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
  }, distance)

test('scrolling through a category shows the goods of all its subcategories, then leads to the next category', async ({
  page,
}) => {
  await page.route('**/searchCategory/list*', (route) => respondWith(route, categoriesById(requestedIds(route))))
  let isBroken = false
  await page.route('**/listByCategoryIds*', (route) => {
    const { navCategoryIds, pageNum, pageSize } = route.request().postDataJSON()
    if (isBroken) return route.abort()
    const goodsPageOf = (id: string) => {
      const count = goodsCounts[Number(id) as keyof typeof goodsCounts]
      const all = Array.from({ length: count }, (_, index) => ({
        mpId: Number(id) * 100 + index,
        mpName: `${id}号${index}`,
      }))
      // With a page size of 10, page 2 of subcategory 102 would be slice(10, 20), which gives its
      // last two goods, 10 and 11. Past the end the page is empty.
      return all.slice((pageNum - 1) * pageSize, pageNum * pageSize)
    }
    // The first page of the four subcategories still succeeds, but the requests after it are
    // aborted until the test resets the flag.
    isBroken = pageNum === 1 && navCategoryIds === '101,102,103,104'
    return respondWith(route, Object.fromEntries(navCategoryIds.split(',').map((id: string) => [id, goodsPageOf(id)])))
  })
  await openCategories(page, 3)
  const tiles = page.locator('.goods-tile')
  const tab = (name: string) => page.getByRole('tab', { name })
  await expect(tiles.first()).toContainText('101号0')

  // A request for goods fails. The next scroll repeats it.
  await scrollBy(page, 600)
  await expect(page.getByText('加载失败，点击重试')).toBeAttached()
  isBroken = false
  await scrollBy(page, -600)

  const seen = new Set<string>()
  const passed = new Set<string>()
  // Reads the tiles, then scrolls 200 px, until the hint at the end comes into view. Names are
  // gathered over all positions, so the goods needn't be rendered at the same time. Goods shown
  // twice make an attempt fail before it scrolls, so lasting duplicates keep the loop from
  // succeeding.
  await expect(async () => {
    const names = await tiles.locator('.goods-info__name').allTextContents()
    expect(new Set(names).size).toBe(names.length)
    for (const name of names) seen.add(name)
    passed.add((await page.getByRole('tab', { selected: true }).allTextContents()).join())
    await scrollBy(page, 200)
    await expect(page.getByText('上拉继续浏览下一个类目')).toBeInViewport({ timeout: 1 })
  }).toPass({ intervals: [250] })
  expect(seen.size).toBe(21)
  // Each entry joins the chosen category and subcategory. A set keeps the order of first
  // insertion, so this shows that 锅具 was marked before 餐具.
  expect([...passed].slice(0, 2)).toEqual(['厨房,锅具', '厨房,餐具'])
  await expect(page.getByText('暂无商品')).toBeAttached()

  await scrollBy(page, 9999)
  await drag(page, [250, 600], [250, 200])
  await expect(tab('浴室')).toHaveAttribute('aria-selected', 'true')
  await expect(tiles).toHaveText([/201号0/, /201号1/, /201号2/])
  await drag(page, [250, 130], [250, 560])
  await expect(tab('厨房')).toHaveAttribute('aria-selected', 'true')
  await expect(tiles.first()).toContainText('101号0')
})

for (const [name, address] of [
  ['the category tab', '/#/category'],
  ['a store', '/#/store/category?storeId=1005'],
])
  test(`the goods in ${name} load only once after the region has changed`, async ({ page }) => {
    const requestedIdLists: string[] = []
    await page.route('**/searchCategory/list*', (route) => respondWith(route, categoriesById(requestedIds(route))))
    await page.route('**/listByCategoryIds*', (route) => {
      const { areaCode, navCategoryIds, pageNum } = route.request().postDataJSON()
      requestedIdLists.push(`${areaCode} ${navCategoryIds} ${pageNum}`)
      return respondWith(route, { 101: [{ mpId: 1, mpName: areaCode }] })
    })
    await openCategories(page, 3, address)
    const goods = page.locator('.goods-tile')
    await expect(goods).toContainText('310115')
    await openPage(page, 'AboutUs')
    await page.evaluate(() => {
      const { minCache } = window.$utils
      minCache.set('location', { ...minCache.get('location'), regionCode: 330106, detailAddress: '文二路391号' })
    })
    await page.goBack()
    await expect(goods).toContainText('330106')
    // A set drops repetitions, so the lists are equal only if no request was made twice. The
    // region is part of each entry, so loading the same goods for a new region is no repetition.
    expect(requestedIdLists).toEqual([...new Set(requestedIdLists)])
  })

test('the category tab shows the ordinary price again when a flash sale ends', async ({ page, sandbox }) => {
  // The clock has to be replaced before the page loads, so that the app's timers run on it. The
  // sale ends after 10 minutes, and the test jumps 11.
  await page.clock.install()
  const sale = { hermesPrice: 8, hermesStatus: 4, hermesEndTime: (await sandbox.now()) + 600_000 }
  let isOver = false
  await page.route('**/searchCategory/list*', (route) => respondWith(route, categoriesById(requestedIds(route))))
  await page.route('**/listByCategoryIds*', (route) => respondWith(route, { 101: [{ mpId: 1, mpName: '铁锅' }] }))
  // Spreading `false` adds no fields, so once the sale is over only the ordinary price is sent.
  await page.route('**/mp/pricestock/list*', (route) =>
    respondWith(route, [{ mpId: 1, salePriceWithTax: 10, ...(!isOver && sale) }]),
  )
  await openCategories(page, 3)
  const goods = page.locator('.goods-tile')
  await expect(goods).toContainText('¥8.00')
  isOver = true
  await page.clock.fastForward(660_000)
  await expect(goods).toContainText('¥10.00')
})

test('the old subcategories stay until those of the next category have loaded, and late responses are ignored', async ({
  page,
}) => {
  // Requests that don't begin with category 1 wait here, under their joined ids, until the test
  // answers them.
  const heldRoutes = new Map<string, Route>()
  await page.route('**/searchCategory/list*', (route) => {
    const ids = requestedIds(route)
    if (ids[0] === '1') return respondWith(route, categoriesById(ids))
    heldRoutes.set(ids.join(), route)
  })
  const waitForHeldRequest = async (id: string) => {
    await expect.poll(() => heldRoutes.has(id)).toBe(true)
    const route = heldRoutes.get(id)!
    // Forgets the request, so that the next wait for the same id needs a new one, such as that of
    // the retry.
    heldRoutes.delete(id)
    return route
  }
  await openCategories(page, 1)
  const tile = (name: string) => page.getByRole('button', { name })
  const chooseTab = (name: string) => page.getByRole('tab', { name }).tap()
  await expect(tile('炒锅')).toBeVisible()

  await chooseTab('浴室')
  const lostRequest = await waitForHeldRequest('2')
  await expect(tile('炒锅')).toBeVisible()
  await lostRequest.fulfill({ json: failedResponse })
  await page.getByRole('button', { name: '重试' }).tap()
  await respondWith(await waitForHeldRequest('2'), categoriesById(['2']))
  await expect(tile('浴巾')).toBeVisible()

  await chooseTab('卧室')
  const lateRequest = await waitForHeldRequest('3')
  await chooseTab('厨房')
  await expect(tile('炒锅')).toBeVisible()
  await respondWith(lateRequest, categoriesById(['3']))
  // A new request for category 3 alone would be held and never answered here, so 枕头 depends on the
  // late response being kept.
  await chooseTab('卧室')
  await expect(tile('枕头')).toBeVisible()
})

test('of many categories, only those near the screen are rendered and loaded', async ({ page }) => {
  const makeCategories = (count: number, level: string, childrenOf: (id: number) => object[] = () => []) =>
    Array.from({ length: count }, (_, index) => makeCategory(index + 1, `${level}${index + 1}`, childrenOf(index + 1)))
  const tree = makeCategories(20, '中', (id) => makeCategories(30, `${id}号小`))
  const requestedIdLists: string[] = []
  let isSlow = false
  await page.route('**/searchCategory/list*', (route) => {
    requestedIdLists.push(...requestedIds(route))
    // Leaves requests for several categories unanswered, after recording their ids. Such a request
    // for 31 is then still pending when 大29 is chosen, and 31 mustn't be requested a second time.
    if (isSlow && requestedIds(route).length > 1) return
    return respondWith(
      route,
      Object.fromEntries(requestedIds(route).map((id) => [id, makeCategory(Number(id), '', tree)])),
    )
  })
  await openCategories(page, 1, undefined, makeCategories(40, '大'))
  // Without `exact`, 1号小1 would also match 1号小10 and 11号小1.
  const tile = (name: string) => page.getByRole('button', { name, exact: true })
  await expect(tile('1号小1')).toBeVisible()
  await expect(tile('20号小1')).toHaveCount(0)
  await page.getByRole('tab', { name: '中20' }).tap()
  await expect(tile('20号小1')).toBeInViewport()
  await expect(tile('10号小1')).toHaveCount(0)

  isSlow = true
  await page.getByRole('tab', { name: '大30' }).tap()
  await expect.poll(() => requestedIdLists.includes('31')).toBe(true)
  expect(requestedIdLists).not.toContain('15')
  await page.getByRole('tab', { name: '大29' }).tap()
  await page.waitForTimeout(500) // waits until the app is idle, when it would load the neighbouring categories
  expect(requestedIdLists.filter((id) => id === '31')).toHaveLength(1)
})

test('a category without subcategories says that it has no goods', async ({ page }) => {
  await page.route('**/searchCategory/list*', (route) => respondWith(route, categoriesById(requestedIds(route))))
  await openCategories(page, 4)
  await page.getByRole('tab', { name: '卧室' }).tap()
  await page.getByRole('tab', { name: '灯具' }).tap()
  await expect(page.getByText('暂无商品')).toBeVisible()
})
