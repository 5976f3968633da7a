/*
 * Covers what a shopper sees while an order is on its way: the rider on a map and the events of a
 * parcel. Both tests plan the server's replies in the sandbox, several for the same path, so that
 * a later request gets a different answer. They then measure positions on the screen as well as
 * texts.
 */
import { expect, test } from '../shopper'

const order = '/oms-api/frontapi/myorder'
const door = { lat: 31.2356, lng: 121.5065 }
const makeResponse = (data: unknown) => ({ code: '0', data })

test('the rider moves smoothly over the map, which always shows the delivery address, too', async ({
  page,
  sandbox,
}) => {
  await sandbox.logIn(page)
  const delivery = { name: '周师傅', mobile: '13811112222' }
  await sandbox.planResponse({ path: `${order}/detail/get`, times: 9, reply: makeResponse({ headerVO: { delivery } }) })
  const rides = '/oms-api/frontapi/myrider/info/get'
  await sandbox.planResponse({
    path: rides,
    reply: makeResponse({ rider: { lat: 31.237, lng: 121.505 }, destination: door }),
  })
  // The rider who brings the order is now some streets away, beyond the edge of the map.
  await sandbox.planResponse({
    path: rides,
    times: 99,
    reply: makeResponse({ rider: { lat: 31.252, lng: 121.49 }, destination: door }),
  })

  // Installed before the page opens, so that the timer which asks for the rider's place can be
  // moved forward instead of waited for.
  await page.clock.install()
  await page.goto('/#/my-order/rider?orderCode=1&packageCode=2')
  await expect(page.getByText('13811112222')).toBeVisible()
  const pins = page.locator('.map-route__pin')
  await expect(pins.last()).toBeVisible() // waits until the map has loaded
  const map = (await page.locator('.map-route').boundingBox())!
  const arePinsOnMap = async () => {
    const boxes = await Promise.all([pins.first().boundingBox(), pins.last().boundingBox()])
    return boxes.every((box) => box!.x >= 0 && box!.x < map.width && box!.y > map.y && box!.y < map.y + map.height)
  }
  expect(await arePinsOnMap()).toBe(true)

  await page.clock.fastForward(5000) // moves on to the next request for the rider's place
  await expect.poll(async () => (await sandbox.requests(rides)).length).toBeGreaterThan(1)
  // Measured inside the page, since a round trip to the test for each frame would be too slow to
  // catch a jump.
  const speeds = await pins.last().evaluate(async (pin) => {
    const measurePin = () => ({ x: pin.getBoundingClientRect().x, time: performance.now() })
    const speeds: number[] = []
    for (let before = measurePin(); speeds.length < 20;) {
      await new Promise(requestAnimationFrame)
      const now = measurePin()
      // Frames less than 16 ms apart count as 16 ms, so that two close ones don't look like a
      // leap. With the limit of 4, a pin may move just under 64 px in such a frame; a jump of 100
      // px gives 6.25 and fails.
      speeds.push(Math.abs(now.x - before.x) / Math.max(16, now.time - before.time))
      before = now
    }
    return speeds
  })
  expect(Math.max(...speeds), 'px in a ms').toBeLessThan(4)
  // Polled, because the map may need a moment to bring both pins back into view.
  await expect.poll(arePinsOnMap).toBe(true)
})

test('the tracking page shows the events of the chosen parcel', async ({ page, sandbox }) => {
  await sandbox.logIn(page)
  const parcels = [1, 2, 3, 4, 5, 6].map((number) => ({ packageCode: `P${number}`, productPicPath: '' }))
  await sandbox.planResponse({ path: `${order}/package/list`, reply: makeResponse(parcels) })
  const tracks = '/oms-api/frontapi/myorderlogistics/order/logistics/get'
  const events = [{ remark: '签收人：本人', logisticsTime: '2024-05-01 10:00:00' }]
  // The first parcel gets no data and shows 暂无物流信息; the reply planned next is for the parcel
  // tapped later. Swapping the two plans would swap the results.
  await sandbox.planResponse({ path: tracks, reply: makeResponse(null) })
  await sandbox.planResponse({
    path: tracks,
    reply: makeResponse({ deliveryType: 3, deliveryRemark: '已签收', detailVOList: events }),
  })

  await page.goto('/#/my-order/express?orderCode=1')
  await expect(page.getByText('共6个包裹')).toBeVisible()
  await expect(page.getByText('暂无物流信息')).toBeVisible()
  const fifth = page.getByRole('tab', { name: '包裹5' })
  await fifth.tap()
  await expect(page.getByText('签收人：本人')).toBeVisible()
  await expect
    .poll(async () => {
      const { x, width } = (await fifth.boundingBox())!
      // Compares the middle of the tab with x = 195. A tab at x = 150 that is 80 wide has its
      // middle at 190, so it is 5 px off and passes.
      return Math.abs(x + width / 2 - 195)
    })
    .toBeLessThan(60)
  // P1 is asked for without a tap, P5 by the tap, and the parcels between them not at all.
  expect((await sandbox.requests(tracks)).map(({ query }) => query.packageCode)).toEqual(['P1', 'P5'])
})
