/*
 * Checks for which region the home page requests prices, depending on the phone's position, a
 * stored place or neither. The region is read from `areaCode` in the last price request that the
 * sandbox has recorded. Positions go through the geocoder first, so its recorded requests show
 * whether the app has asked for a region at all.
 */
import { expect, openHome, pageNamed, test } from '../shopper'

const prices = '/social-web/frontapi/searchresult/mp/pricestock/list'
const iPhone = 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148 Safari/604.1'

test.use({ userAgent: iPhone }) // on an iPhone, the home page asks for the position by itself

for (const { place, areaCode, phone, map } of [
  { place: 'district', areaCode: '110101', phone: [39.9219, 116.4435], map: [39.92327, 116.4497] },
  { place: 'city without districts', areaCode: '441900', phone: [23.0229, 113.7465], map: [23.02021, 113.7517] },
]) {
  test(`the home page shows the prices of the ${place} where the phone is`, async ({ page, context, sandbox }) => {
    await context.grantPermissions(['geolocation'])
    await context.setGeolocation({ latitude: phone[0], longitude: phone[1] })
    await openHome(page)
    // Scrolls again on each attempt until a price request with the expected region has been
    // recorded.
    await expect(async () => {
      await pageNamed(page, 'Index')
        .locator('.page__scroller')
        .evaluate((home) => home.scrollBy(0, 600))
      expect((await sandbox.requests(prices)).at(-1)?.query.areaCode).toBe(areaCode)
    }).toPass({ intervals: [200] })
    const [geocoderRequest] = await sandbox.requests('/map-service/ws/geocoder/v1')
    // The app has to convert the phone's position, since Chinese maps are off by some 500 m.
    const [latitude, longitude] = String(geocoderRequest.query.location).split(',').map(Number)
    // Four decimals allow a difference of less than 0.00005 degrees, some 5 m of latitude, so an
    // unconverted position fails.
    expect(latitude).toBeCloseTo(map[0], 4)
    expect(longitude).toBeCloseTo(map[1], 4)
  })
}

test('a restart keeps the place that the shopper has chosen', async ({ page, context, sandbox }) => {
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ latitude: 39.9219, longitude: 116.4435 })
  await openHome(page)
  const readRegionCode = () => page.evaluate(() => window.$utils.minCache.get('location')?.regionCode)
  await expect.poll(readRegionCode).toBe(110101)
  await page.evaluate(() => {
    const { minCache } = window.$utils
    // Stores a place in another city while the phone stays where it is. If the restart located the
    // phone again, the prices would be those of 110101 instead of 330106.
    minCache.set('location', { ...minCache.get('location'), latitude: 30.25, longitude: 120.16, regionCode: 330106 })
  })
  await page.reload()
  await expect(pageNamed(page, 'Index').locator('.goods-tile').first()).toContainText('¥')
  expect((await sandbox.requests(prices)).at(-1)?.query.areaCode).toBe('330106')
  // The one request is from the first start.
  expect(await sandbox.requests('/map-service/ws/geocoder/v1')).toHaveLength(1)
})

// Codes 1 and 2 are the browser's errors for a denied permission and an unavailable position. The
// third phone never calls back, so only a time limit in the app can end the wait.
for (const [phone, getCurrentPosition] of [
  ['refuses', '(_, refuse) => refuse({ code: 1 })'],
  ['does not know', '(_, refuse) => refuse({ code: 2 })'],
  ['says nothing of', '() => {}'],
]) {
  test(`the home page shows the prices of the default place if the phone ${phone} its position`, async ({
    page,
    sandbox,
  }) => {
    // The clock has to be replaced before the page loads, so that the app's timers follow it and
    // 15 seconds pass at once.
    await page.clock.install()
    await page.addInitScript(`navigator.geolocation.getCurrentPosition = ${getCurrentPosition}`)
    await openHome(page)
    await expect(pageNamed(page, 'Index').locator('.goods-tile').first()).toBeVisible()
    await page.clock.fastForward(15_000)
    await expect(page.getByText('定位中')).toHaveCount(0)
    await expect.poll(async () => (await sandbox.requests(prices)).at(-1)?.query.areaCode).toBe('310115')
  })
}
