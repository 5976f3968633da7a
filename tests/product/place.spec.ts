/*
 * Checks how product pages and the favourites react when the delivery address changes or the
 * server refuses a request that depends on it. The tests plan replies in the sandbox or hold back
 * requests with routes, change the address, and then look at the page or at the requests the
 * sandbox has recorded. A plan or route has to be in place before the step that sends the request
 * it is meant for. The Hangzhou area code ties the planned replies to the new address, so that
 * requests for the former one are answered as usual.
 */
import type { Page } from '@playwright/test'
import { productByName } from '../../sandbox/world/goods/goods'
import { getFromServer, failedResponse, expect, openPage, pageNamed, postToServer, test } from '../shopper'

const hangzhou = { areaCode: '330106' }
const prices = '/social-web/frontapi/searchresult/mp/pricestock/list'
const saleArea = '/back-product-web/frontapi/product/salearea/get'
/**
 * A regular answer that rules out the area, unlike failedResponse, which stands for a refused
 * request.
 */
const isUnsold = { code: '0', data: { canAreaNotSale: true } }

const returnShirt = async () => [{ mpId: 1501020300, hermesId: '' }]
/**
 * Takes the path first and the page later, because the table of tests below is built before any
 * page exists. The rows it loads supply mpId and hermesId, as returnShirt does.
 */
const goodsLoaderFor = (path: string) => (page: Page) => getFromServer(page, `/hermes-web/frontapi/${path}/mp/list`)

for (const [name, path, goods] of [
  ['a product', 'product/detail', returnShirt],
  ['a trial', 'product/trial', goodsLoaderFor('trial')],
  ['a bargain', 'hermes/bargain-detail', goodsLoaderFor('bargain')],
] as const)
  test(`price and sale area of ${name} are requested again if they are refused for a new delivery address`, async ({
    page,
    sandbox,
  }) => {
    await page.route(/mp\/(?:pricestock|polymerization)/, async (route) => {
      const response = await route.fetch()
      const responseBody = await response.json()
      // Only prices for the new area become 777, so that 777.00 on the page proves that a price
      // request for that area succeeded. A refused response may have no data, hence the empty
      // list.
      if (route.request().url().includes('areaCode=330106'))
        for (const row of responseBody.data ?? []) Object.assign(row, { productPriceSale: null, salePriceWithTax: 777 })
      await route.fulfill({ response, json: responseBody })
    })
    await sandbox.logIn(page, { hasAddresses: true })
    const [{ mpId, hermesId }] = await goods(page)
    await page.goto(`/#/${path}?mpId=${mpId}&hermesId=${hermesId}`)
    // Waits for the request for the former address before the page is covered by another.
    await expect.poll(async () => (await sandbox.requests(saleArea)).length).toBe(1)

    // The location changes while the product page lies beneath another page, so it has to notice
    // the new address on the way back.
    await openPage(page, 'AboutUs')
    await page.evaluate(() => {
      const place = {
        regionCode: 330106,
        cityCode: 330100,
        address: '杭州市西湖区',
        latitude: 30.27,
        longitude: 120.13,
      }
      window.$utils.minCache.set('location', place)
    })
    await sandbox.planResponse({ path: prices, query: { ...hangzhou, ids: String(mpId) }, reply: failedResponse })
    // The refusal is planned before the answer that the area is unsold, so the message about the
    // area can appear only after a second request.
    for (const reply of [failedResponse, isUnsold])
      await sandbox.planResponse({ path: saleArea, query: hangzhou, reply })
    await page.goBack()
    await expect(page.getByText('777.00').first()).toBeVisible()
    await expect(page.getByText(/该商品在.*不支持/).first()).toBeVisible()
  })

for (const [name, reply] of [
  ['has no price for it', { code: '0', data: [] }],
  ['refuses the request for it', failedResponse],
] as const)
  test(`goods don’t keep the price of the last region if the new region ${name}`, async ({ page, sandbox }) => {
    await sandbox.logIn(page, { hasAddresses: true })
    await postToServer(page, '/crm-web/frontapi/member/favorite/product/add', { entityId: 1501020300 })
    await page.goto('/#/product/collection')
    const favorites = pageNamed(page, 'ProductCollection').locator('.goods-tile')
    // The filter also matches '¥--', so the locator still finds the tile after its price is gone.
    // Tapping it requires that exactly one tile matches.
    const priced = favorites.filter({ hasText: '¥' })
    await priced.tap()
    const product = pageNamed(page, 'ProductDetail')
    const buy = product.getByRole('button', { name: '立即购买' })
    await expect(buy).toBeEnabled()
    const variant = product.getByRole('button', { name: /^已选 .+, / })
    await expect(variant).toBeVisible()

    // Planned only now, so that the page first shows a real price. The high number of times keeps
    // repeated requests from bringing a price after all.
    await sandbox.planResponse({ path: prices, query: hangzhou, times: 1000, reply })
    await product.getByText('送至').first().tap()
    await page.getByText('文二路391号西湖花园').tap()
    await expect(product.locator('.info-box')).toContainText('¥--')
    await expect(buy).toBeDisabled()
    // The chosen variant has to survive the loss of the price.
    await expect(variant).toBeVisible()
    await product.getByRole('button', { name: '收藏', exact: true }).tap()
    await expect(product.getByRole('button', { name: '已收藏' })).toBeVisible()
    await page.goBack()
    await expect(favorites).toHaveCount(2)
    // This list was loaded with the price of the former region, so it has to be updated as well.
    await expect(priced).toHaveText(/¥--/)
  })

test('a product page requests the pickup station again if it is refused', async ({ page, sandbox }) => {
  // Planned before the login and the visit, so that the page's first request for the station is
  // already refused.
  await sandbox.planResponse({ path: '/hermes-web/frontapi/mystation/hermes/get', reply: failedResponse })
  await sandbox.logIn(page)
  const potatoes = productByName('云南红皮黄心土豆').id
  await page.goto(`/#/product/detail?mpId=${potatoes}&hermesId=2900005&hermesType=2900&hermesSubType=2901`)
  await expect(page.getByRole('button', { name: /^送至.*号/ })).toBeVisible()
})

test('the sale area of a delivery address is checked again when the map has found its coordinates', async ({
  page,
  sandbox,
}) => {
  let respond = () => {}
  // The promise runs its callback at once, so respond is the real resolver from here on. The empty
  // function above only gives it a value beforehand.
  const released = new Promise<void>((resolve) => (respond = resolve))
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto('/#/product/detail?mpId=1501020300')
  await pageNamed(page, 'ProductDetail').getByText('送至').first().tap()
  await page.route(/geocoder/, (route) => released.then(() => route.continue()))
  await page.getByText('文二路391号西湖花园').tap()
  // Lists, for each sale area request for the new area, whether it carried a latitude. [false]
  // means one check without coordinates, and [false, true] a second one with them.
  const wereCoordinatesSent = async () =>
    (await sandbox.requests(saleArea))
      .filter(({ query }) => query.areaCode === hangzhou.areaCode)
      .map(({ query }) => 'latitude' in query)
  // Has to be seen before respond() is called, as it shows that the first check doesn't wait for
  // the map.
  await expect.poll(wereCoordinatesSent).toEqual([false])
  respond()
  await expect.poll(wereCoordinatesSent).toEqual([false, true])
})

test('a late response for an earlier delivery address doesn’t change the product page', async ({ page, sandbox }) => {
  let respond = () => {}
  const released = new Promise<void>((resolve) => (respond = resolve))
  // Holds back the page layout for the first address and finally answers with no modules, so that
  // applying it would remove the tab checked at the end.
  await page.route(/release\/get.*type=24.*cityCode=330100/, async (route) => {
    await released
    await route.fulfill({ json: { code: '0', data: { moduleList: [] } } })
  })
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto('/#/product/detail?mpId=1501020300')
  const product = pageNamed(page, 'ProductDetail')
  for (const address of ['文二路391号西湖花园', '世纪大道100号12楼']) {
    await product.getByText('送至').first().tap()
    await page.getByText(address).last().tap()
    await expect(product.getByRole('button', { name: new RegExp(`^送至.*${address}`) })).toBeVisible()
  }
  // Starts listening before the release, or the response could arrive unnoticed.
  const response = page.waitForResponse(/release\/get.*type=24.*cityCode=330100/)
  respond()
  await (await response).finished()
  // The tab is visible already, so the check would pass at once. The pause gives the page time to
  // apply the late response if it were going to.
  await page.waitForTimeout(300)
  await expect(product.getByRole('tab', { name: '评价' })).toBeVisible()
})
