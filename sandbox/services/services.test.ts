// @vitest-environment node
import { beforeEach, describe, expect, it } from 'vitest'
import { newShopper } from '../testing'
import { day, lotteries, members, moveClock, now, seckills } from '../world'

const guest = newShopper()
// Tests here move the clock, spend points and receive coupons. The reset before each of them lets
// them run in any order.
beforeEach(() => guest.post('/sandbox/control/reset'))

/**
 * Returns a new shopper who is logged in, with a session separate from that of `guest`.
 */
async function member() {
  const shopper = newShopper()
  await shopper.logIn()
  return shopper
}
const pointsOf = async (shopper: typeof guest) =>
  (await shopper.get('/membra-web/frontapi/mywallet/detail/get')).data.integration

/** The first module of a page with this code. */
async function moduleOf(type: number, templateCode: string) {
  // Module ids are looked up on the published page instead of being written into the tests. A page
  // without such a module fails here.
  const { data } = await guest.get('/api/frontapi/cms/page/release/get', { type, terminal: 2 })
  return data.moduleList.find((module: { templateCode: string }) => module.templateCode === templateCode).id
}

describe('coupons', () => {
  const receive = '/hermes-web/frontapi/common/user/coupon/receive'
  const [discount, forPoints, bySharing, ahead] = [3500003, 3500008, 3500009, 3500011]

  it('are received once, and then show on every page', async () => {
    const shopper = await member()
    const count = async () => (await shopper.get('/hermes-web/frontapi/mycoupon/count/get', { canUse: 1 })).data
    const before = await count()
    // Sends both requests before either has been answered, as a double tap does. Which one wins
    // doesn't matter, so the codes are sorted before they are compared.
    const replies = await Promise.all([1, 2].map(() => shopper.post(receive, { id: discount, activityPlatform: 1 })))
    expect(replies.map(({ code }) => code).toSorted()).toEqual(['0', '1'])

    expect((await count()).productNum).toBe(before.productNum + 1)
    const offer = await shopper.get('/hermes-web/frontapi/couponcenter/coupon/get', { hermesId: discount })
    expect(offer.data).toMatchObject({ isReceive: 1, canReceive: 0 })
    const wallet = await shopper.get('/membra-web/frontapi/mywallet/detail/get')
    // The wallet shows one number for both kinds of coupons. With 3 for products and 2 for freight
    // before, it has to show 6 now.
    expect(wallet.data.discountCouponNum).toBe(before.productNum + before.freightNum + 1)
  })

  it('cost their points once for a double tap, and nothing when they are refused', async () => {
    const shopper = await member()
    const before = await pointsOf(shopper)
    const replies = await Promise.all([1, 2].map(() => shopper.post(receive, { id: forPoints })))
    expect(replies.map(({ code }) => code).toSorted()).toEqual(['0', '1'])
    // The coupon costs 500 points. Two successful requests, or a refused one that still took its
    // points, would leave less.
    expect(await pointsOf(shopper)).toBe(before - 500)
    // Sets the balance one point below the price. This changes the sandbox's data directly and
    // relies on the logged-in shopper being the first member.
    members[0].points = 499
    expect((await shopper.post(receive, { id: forPoints })).code).toBe('010118')
    expect(await pointsOf(shopper)).toBe(499)
  })

  it('are refused to guests, before their time, and without the friends that they need', async () => {
    // Guests are turned away by the status of the response, whereas members get a normal response
    // with an error code.
    expect((await guest.post(receive, { id: discount })).statusCode).toBe(401)
    const shopper = await member()
    for (const id of [ahead, bySharing, 1]) expect((await shopper.post(receive, { id })).code).not.toBe('0')
  })
})

describe('goods of a module', () => {
  const list = '/api/frontapi/cms/module/product/list'
  type Row = { mpId: number; categoryId: number }

  it('come page by page, each once, also by category', async () => {
    const moduleId = await moduleOf(3, 'goods-recommend')
    // Loads all pages of a list, the first one separately, because it tells how many pages follow.
    // The number of different ids has to equal the announced total, so a product that is repeated
    // on one page and missing from another is noticed.
    const pagesOf = async (query: Record<string, number>) => {
      const first = (await guest.get(list, { moduleId, currentPage: 1, itemsPerPage: 12, ...query })).data
      const rows: Row[] = first.listObj
      for (let currentPage = 2; currentPage <= first.totalPage; currentPage++)
        rows.push(...(await guest.get(list, { moduleId, currentPage, itemsPerPage: 12, ...query })).data.listObj)
      expect(new Set(rows.map(({ mpId }) => mpId)).size).toBe(first.total)
      return { rows, categories: first.navCategoryList as { categoryId: number }[] }
    }
    const { rows, categories } = await pagesOf({})
    expect(rows.length).toBeGreaterThan(12)
    const byCategory = await Promise.all(categories.map(({ categoryId }) => pagesOf({ categoryId })))
    // The lists of the categories together are as long as the full list, so no product is lost or
    // counted twice when the shopper switches between categories.
    expect(byCategory.flatMap(({ rows }) => rows).length).toBe(rows.length)
  })
})

it('a seckill ends at its hour: price, tag and list change together', async () => {
  const [running, next] = seckills()
  const price = async (ids: number) =>
    (await guest.get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids })).data[0]
  // A product that is also in the next sale could get its tag back as soon as the clock moves, so
  // one that is only in the running sale is chosen.
  const mpId = running.productIds.find((id) => !next.productIds.includes(id))!
  expect((await price(mpId)).hermesPriceTag).toBe('秒杀价')
  moveClock(running.endTime - now() + 1000)
  expect((await price(mpId)).hermesPriceTag).not.toBe('秒杀价')
  const [slot] = (await guest.get('/hermes-web/frontapi/seckill/time/list')).data
  const goods = (await guest.get('/hermes-web/frontapi/seckill/mp/list', { time: slot.time })).data
  expect(goods.map((row: { mpId: number }) => row.mpId)).not.toContain(mpId)
})

it('a draw is free once a day; then it spends points, and only when the shopper agreed', async () => {
  const shopper = await member()
  const [{ id: hermesId, cost, awards, consolation }] = lotteries
  const draw = (isPointExchange: number) =>
    shopper.post('/hermes-web/frontapi/lottery/post', { hermesId, isPointExchange })
  // Returns the points that a draw brings. An award of type 4 gives the lottery's consolation
  // points, and an award without points gives 0.
  const gain = ({ awardId }: { awardId: number }) => {
    const { type, points = 0 } = awards.find(({ id }) => id === awardId)!
    return type === 4 ? consolation : points
  }
  const before = await pointsOf(shopper)
  // The shopper agrees to pay, but the day's free draw is still used first, so no cost may be
  // taken off.
  const free = (await draw(1)).data
  expect(await pointsOf(shopper)).toBe(before + gain(free))
  // With the free draw gone, a draw without the shopper's agreement is refused. It must not cost
  // anything either, which the sum after the paid draw confirms.
  expect((await draw(0)).code).not.toBe('0')
  const paid = (await draw(1)).data
  // Starting from 100 points, a free draw that wins 5 and a paid one that costs 10 and wins 20
  // have to leave 115.
  expect(await pointsOf(shopper)).toBe(before + gain(free) - cost + gain(paid))
  const { data } = await shopper.get('/hermes-web/frontapi/lottery/get', { hermesId })
  expect(data.userAccount).toMatchObject({ lotteryNum: 0, point: await pointsOf(shopper) })
})

it('each game rewards one visit a day', async () => {
  const shopper = await member()
  const isRewarded = async (type: number | '') =>
    (await shopper.post('/membra-web/frontapi/game/reward/add', { type })).code === '0'
  // The order of the rows matters: the second visit to game 1 is refused only because of the
  // first. Game 2 is still rewarded afterwards, so each game counts its own visits, and a request
  // without a type gets nothing.
  for (const [type, expected] of [
    [1, true],
    [1, false],
    [2, true],
    ['', false],
  ] as const)
    expect(await isRewarded(type)).toBe(expected)
  // A day later, the game that was refused before gives its reward again.
  moveClock(day)
  expect(await isRewarded(1)).toBe(true)
})
