/*
 * Checks when a flash sale opens, which price a coming sale shows, and how the button for
 * reminders takes taps. Each test fetches real slots or goods from the sandbox, changes a few
 * fields and plans the result as a response to the page. The plans have to be in place before the
 * page opens.
 */
import { expect, holdRequests, namesOfOpenPages, pageNamed, test } from '../shopper'

const slots = '/hermes-web/frontapi/seckill/time/list'

test('the next flash sale opens once at the server’s time, even if the phone’s clock is two hours fast', async ({
  page,
  sandbox,
  request,
}) => {
  await page.addInitScript(() => {
    // The two `performance` values add up to the real time in ms, and 7,200,000 ms are the two
    // hours. `Date.now` would be no use here, since it is replaced below.
    const now = () => performance.timeOrigin + performance.now() + 7_200_000
    const RealDate = Date
    // This can't be an arrow function, because the app calls it with `new`. The returned real date
    // takes the place of the new object.
    window.Date = function (...given: []) {
      return given.length ? new RealDate(...given) : new RealDate(now())
    } as any
    Object.assign(window.Date, { parse: RealDate.parse, UTC: RealDate.UTC, now, prototype: RealDate.prototype })
  })
  const { data } = await (await request.get(slots)).json()
  const now = await sandbox.now()
  const start = now + 6000
  const earlier = [
    { ...data[0], time: '刚才' },
    { ...data[0], status: 2, dateTimeInMillis: start, now },
  ]
  await sandbox.planResponse({ path: slots, reply: { code: '0', data: earlier } })
  await page.goto('/#/hermes/seckill')
  const seckill = pageNamed(page, 'HermesSeckill')
  await expect(seckill.getByText('暂无秒杀商品')).toBeVisible()

  const goods = seckill.getByRole('article').filter({ hasText: '马上抢' }).first()
  await expect(goods).toBeVisible({ timeout: 15_000 })
  expect(await sandbox.now()).toBeGreaterThanOrEqual(start)
  const price = (await goods.textContent())!.match(/¥([\d.]+)/)![1]
  await page.waitForTimeout(2000)
  // One request got the planned slots, the other came once the sale had started. The pause before
  // this gives a page that keeps asking the time to show it.
  expect(await sandbox.requests(slots)).toHaveLength(2)
  await goods.getByRole('button', { name: '马上抢' }).tap()
  await expect(pageNamed(page, 'ProductDetail')).toContainText(price)
})

test('a coming flash sale shows its price, not that of the current one', async ({ page, sandbox, request }) => {
  const list = '/hermes-web/frontapi/seckill/mp/list'
  const { data } = await (await request.get(slots)).json()
  const { data: goods } = await (await request.get(list, { params: { time: data[0].time } })).json()
  const toCome = { ...goods[0], status: 2, storeLimit: 0, hermesId: 7, hermesPrice: 3 }
  await sandbox.planResponse({ path: list, reply: { code: '0', data: [toCome] } })
  await page.route('**/pricestock/list?*', (route) => {
    const [{ mpId }] = goods
    // A request without the coming sale's id gets 5, so the wrong price would show up on the page.
    const hermesPrice = new URL(route.request().url()).searchParams.get('hermesId') === '7' ? 3 : 5
    return route.fulfill({ json: { code: '0', data: [{ mpId, hermesPrice, canAddCart: 1 }] } })
  })
  await page.goto('/#/hermes/seckill')
  await expect(pageNamed(page, 'HermesSeckill').getByRole('article')).toContainText('¥3')
})

test('taps beside a button that is setting a reminder neither repeat the request nor open the product', async ({
  page,
  sandbox,
  request,
}) => {
  const list = '/hermes-web/frontapi/seckill/mp/list'
  const { data } = await (await request.get(slots)).json()
  const { data: goods } = await (await request.get(list, { params: { time: data[0].time } })).json()
  const toCome = { ...goods[0], status: 2, notifyApplied: 0 }
  await sandbox.planResponse({ path: list, reply: { code: '0', data: [toCome] } })
  // From the second request on, the list says that the reminder is set.
  await sandbox.planResponse({ path: list, reply: { code: '0', data: [{ ...toCome, notifyApplied: 1 }] }, times: 9 })
  await sandbox.logIn(page)
  await page.goto('/#/hermes/seckill')
  const seckill = pageNamed(page, 'HermesSeckill')
  const remind = seckill.getByRole('button', { name: '提醒我', exact: true })
  const respond = await holdRequests(page, 'seckill/user/modify/add')
  const { x, y, width } = (await remind.boundingBox())!
  for (const pause of [0, 300, 1000]) {
    await page.waitForTimeout(pause)
    // The point lies 4 px above the button's box. The first tap there must still start the
    // request, and the other two arrive while it is held back.
    await page.touchscreen.tap(x + width / 2, y - 4)
  }
  await expect(remind).toHaveAttribute('aria-busy', 'true')
  respond()
  await expect(seckill.getByRole('button', { name: '取消提醒' })).toBeVisible()
  expect(await namesOfOpenPages(page)).not.toContain('ProductDetail')
})
