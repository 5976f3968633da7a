/*
 * Follows a shopper who chooses where to shop: by city, on the map, by search or from the member's
 * addresses. The chosen place is kept in `minCache` under "location", and the tests compare its
 * region, the open pages and the price requests. Several tests delay the geocoder or the address
 * list, because a late answer must neither replace a newer choice nor move what is already on the
 * screen.
 */
import type { Page, Route } from '@playwright/test'
import { exampleProductIds } from '../../sandbox/world'
import { fillAddress } from '../cart/buying'
import { expect, holdRequests, openHome, openPage, pageNamed, namesOfOpenPages, test } from '../shopper'

const prices = '/social-web/frontapi/searchresult/mp/pricestock/list'
const geocoder = '/map-service/ws/geocoder/v1'

const shoppingRegionOf = (page: Page): Promise<string> =>
  page.evaluate(() => String(window.$utils.minCache.get('location')?.regionCode))

test('without a known place, the shopper chooses one by a city and an address, and sees its prices', async ({
  page,
  sandbox,
}) => {
  await openHome(page)
  // The home page has stored a place by now. Both entries are deleted, so that the category page
  // finds none and sends the shopper to the choice of a city.
  await page.evaluate(() => {
    for (const key of ['position', 'location'] as const) window.$utils.minCache.delete(key)
  })
  await page.goto('/#/category')
  await pageNamed(page, 'PositionChooseCity').getByRole('button', { name: '杭州市' }).first().tap()
  const place = pageNamed(page, 'Position').getByText('浙江省杭州市上城区').first()
  await place.tap()
  await expect(pageNamed(page, 'Category')).toBeVisible()
  // The pages for choosing must not remain in the history, or going back from the category page
  // would lead into them again.
  expect(await namesOfOpenPages(page)).toEqual(['Category'])
  expect(await shoppingRegionOf(page)).toBe('330102')

  await pageNamed(page, 'Category').getByRole('button', { name: '首页' }).tap()
  await expect(async () => {
    await pageNamed(page, 'Index')
      .locator('.page__scroller')
      .evaluate((home) => home.scrollBy(0, 600))
    expect((await sandbox.requests(prices)).at(-1)?.query.areaCode).toBe('330102')
  }).toPass({ intervals: [200] })
})

test('the map lists the places around its last position, and choosing one for an address doesn’t change where the shopper shops', async ({
  page,
  sandbox,
}) => {
  await page.goto('/#/position?select=1')
  await page.getByRole('button', { name: '更多地址' }).tap()
  const rows = page.locator('.position-map__place')
  await expect(rows.first()).toBeVisible()
  const before = await shoppingRegionOf(page)

  const map = (await page.locator('.leaflet-container').boundingBox())!
  // Playwright's touchscreen can only tap, so the drag is sent through Chromium's debugging
  // protocol.
  const finger = await page.context().newCDPSession(page)
  async function dragMap() {
    const [x, y] = [map.x + map.width - 40, map.y + map.height / 2]
    // Without a distance, the list of touch points is empty, as the protocol demands for
    // "touchEnd".
    const sendTouch = (type: 'touchStart' | 'touchMove' | 'touchEnd', distance?: number) =>
      finger.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: distance === undefined ? [] : [{ x: x - distance, y }],
      })
    await sendTouch('touchStart', 0)
    // Ten moves of 30 pixels take the finger 300 pixels to the left. It starts 40 pixels from the
    // right edge, to have enough room.
    for (let distance = 30; distance <= 300; distance += 30) await sendTouch('touchMove', distance)
    await sendTouch('touchEnd')
  }
  const requestCount = (await sandbox.requests(geocoder)).length
  // The delay applies to the first drag's request, so the second drag's answer overtakes it. The
  // list must show the places of the second position, and still do so after the first answer has
  // come.
  await sandbox.planResponse({ path: geocoder, delay: 2000 })
  await dragMap()
  await expect.poll(async () => (await sandbox.requests(geocoder)).length).toBe(requestCount + 1)
  await dragMap()
  await expect.poll(async () => (await sandbox.requests(geocoder)).length).toBe(requestCount + 2)
  await expect(page.locator('.position-map__outdated')).toHaveCount(0)
  const found = await rows.first().innerText()
  await page.waitForTimeout(2000) // waits until the delayed first response has arrived
  expect(await rows.first().innerText()).toBe(found)

  await rows.nth(1).tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index'])
  // With `select=1`, a place is chosen for an address only, so the stored shopping region has to
  // stay as it was.
  expect(await shoppingRegionOf(page)).toBe(before)
})

test('the member’s addresses don’t push down the current address when they load late', async ({ page, sandbox }) => {
  await sandbox.logIn(page, { mobile: '13800000000' })
  // The promise resolves with the route of the address list. The request hangs until the test
  // calls `continue` on it, so the heading's position can be measured before the addresses are
  // there.
  const heldRoute = new Promise<Route>((resolve) => void page.route(/myaddress\/address\/list/, resolve))
  await page.goto('/#/position')
  const current = page.getByRole('heading', { name: '当前地址' })
  await expect(page.getByRole('heading', { name: '附近地址' })).toBeVisible()
  await page.waitForTimeout(500) // waits until the page has slid in
  const currentCityTop = async () => (await current.boundingBox())!.y
  const before = await currentCityTop()
  await (await heldRoute).continue()
  await expect(page.locator('.address-receive .position-list').first()).toBeVisible()
  // With 0 decimals, the heading may move by less than half a pixel.
  expect(await currentCityTop()).toBeCloseTo(before, 0)
})

test('changing the city repeats the search for places there', async ({ page }) => {
  await page.goto('/#/position?select=1')
  const search = pageNamed(page, 'Position').locator('.search-top')
  await search.getByRole('textbox').fill('公园')
  await expect(search.locator('.position-list').first()).toContainText('上海市')
  await search.getByRole('button', { name: '上海市' }).tap()
  await pageNamed(page, 'PositionChooseCity').getByRole('button', { name: '杭州市' }).first().tap()
  // The search text isn't typed again, so the new results must come from the change of the city
  // alone.
  await expect(search.locator('.position-list').first()).toContainText('杭州市')
})

test('a choice of a place that hangs can be left, then changes nothing, and blocks no later choice', async ({
  page,
}) => {
  await openHome(page)
  const position = pageNamed(page, 'Position')
  const places = position.locator('.search-top .position-list')
  async function searchPark() {
    await openPage(page, 'Position')
    await position.getByRole('textbox').fill('公园')
    await places.first().waitFor()
  }
  await searchPark()
  // The geocoder's answer is held back so that the choice of the first place hangs, and the
  // shopper can leave during "请稍候".
  const respond = await holdRequests(page, geocoder, 1)
  const request = page.waitForRequest(`**${geocoder}*`)
  await places.first().tap()
  await request
  await expect(page.getByText('请稍候')).toBeVisible()
  await position.getByRole('button', { name: '返回' }).tap()
  await expect(position).toHaveCount(0)

  await searchPark()
  const response = page.waitForResponse(`**${geocoder}*`)
  respond()
  await response
  await page.waitForTimeout(500) // enough time for the late response to choose the first place
  // If the abandoned choice still took effect, it would close the page that has been opened anew.
  // The list must still be there, and a tap on the second place must work.
  await expect(places.first()).toBeVisible()
  await places.nth(1).tap()
  await expect.poll(() => namesOfOpenPages(page)).toEqual(['Index'])
})

test('an address that is added while choosing a place becomes the place where the shopper shops', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page, { hasAddresses: true })
  await page.goto('/#/position?location=position')
  await page.getByRole('button', { name: '新增收货地址' }).tap()
  await fillAddress(page)
  await page.getByRole('button', { name: '保存' }).tap()
  await expect(pageNamed(page, 'Index')).toBeVisible()
  await openPage(page, 'ProductDetail', { mpId: exampleProductIds.plain })
  await expect(page.getByRole('button', { name: /^送至/ })).toHaveText(/^送至\s*浙江省杭州市西湖区 文三路1号/)

  // The stored position stays on the phone after a logout. It must name the district only, not the member's house.
  await openPage(page, 'Position')
  await expect(page.locator('.position-current')).toContainText('当前地址西湖区')
})

for (const [city, district] of [
  ['a city', '徐汇区'],
  ['a city without districts', ''],
])
  test(`the product page shows the street of the chosen delivery address, in ${city}`, async ({ page, sandbox }) => {
    await sandbox.logIn(page, { mobile: '13800000000' })
    // Changes the sandbox's real answer on its way to the page, so that the same addresses can
    // also be shown without a district.
    await page.route('**/myaddress/address/list*', async (route) => {
      const response = await (await route.fetch()).json()
      if (!district) for (const row of response.data) Object.assign(row, { regionCode: '', regionName: '' })
      await route.fulfill({ json: response })
    })
    await page.goto('/#/position')
    await pageNamed(page, 'Position').getByText('天平路320弄').tap()
    await expect(pageNamed(page, 'Index')).toBeVisible()
    await openPage(page, 'ProductDetail', { mpId: exampleProductIds.plain })
    // With an empty district, the pattern expects the street right after "上海市" and a space, so
    // neither a repeated city nor a second space gets through.
    const address = new RegExp(`^送至\\s*上海市${district} 天平路320弄`)
    await expect(page.getByRole('button', { name: /^送至/ })).toHaveText(address)
  })
