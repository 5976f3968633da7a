/*
 * Tests receiving coupons from the coupon centre: double taps, the price in points and the cases
 * that are refused. The tests compare with values loaded beforehand, so they don't depend on what
 * the demo member owns at the start.
 */
import { describe, expect, it } from 'vitest'
import { logInMember, newShopper } from '../testing'
import { addTransactionsIfCovered, minute, moveClock } from '../world'

const guest = newShopper()

const loadPointsOf = async (shopper: typeof guest) =>
  (await shopper.get('/membra-web/frontapi/mywallet/detail/get')).data.integration

describe('coupons', () => {
  const receive = '/hermes-web/frontapi/common/user/coupon/receive'
  const [discount, forPoints, bySharing, ahead] = [3500003, 3500008, 3500009, 3500011]

  it('are received only once by a double tap, and count on all pages', async () => {
    const shopper = await logInMember()
    const loadCouponCounts = async () =>
      (await shopper.get('/hermes-web/frontapi/mycoupon/count/get', { canUse: 1 })).data
    const before = await loadCouponCounts()
    // Both requests are sent before either is answered. Which one wins doesn't matter, so the
    // codes are sorted before they are compared.
    const responses = await Promise.all([1, 2].map(() => shopper.post(receive, { id: discount, activityPlatform: 1 })))
    expect(responses.map(({ code }) => code).toSorted()).toEqual(['0', '1'])

    expect((await loadCouponCounts()).productNum).toBe(before.productNum + 1)
    const offer = await shopper.get('/hermes-web/frontapi/couponcenter/coupon/get', { hermesId: discount })
    expect(offer.data).toMatchObject({ isReceive: 1, canReceive: 0 })
    const wallet = await shopper.get('/membra-web/frontapi/mywallet/detail/get')
    // The wallet counts product and freight coupons together, so both earlier counts are added.
    expect(wallet.data.discountCouponNum).toBe(before.productNum + before.freightNum + 1)
  })

  it('cost their points once for a double tap, and nothing when they are refused', async () => {
    const shopper = await logInMember()
    const before = await loadPointsOf(shopper)
    const responses = await Promise.all([1, 2].map(() => shopper.post(receive, { id: forPoints })))
    expect(responses.map(({ code }) => code).toSorted()).toEqual(['0', '1'])
    expect(await loadPointsOf(shopper)).toBe(before - 500)
    // Leaves 499 points, one less than the price of 500. From a balance of 2000, 1501 would be
    // spent.
    const rest = (await loadPointsOf(shopper)) - 499
    addTransactionsIfCovered({ memberId: 10001, account: 'points', move: 'spend', amount: rest, reason: '积分换购' })
    // Without this step, the coupon could be refused as a repeat within one second, before the
    // points are checked.
    moveClock(minute)
    expect((await shopper.post(receive, { id: forPoints })).code).toBe('010118')
    expect(await loadPointsOf(shopper)).toBe(499)
  })

  it('can’t be received by guests, before their start, or without the friends’ help that they need', async () => {
    // Guests are stopped by the login check, which shows in the HTTP status.
    expect((await guest.post(receive, { id: discount })).statusCode).toBe(401)
    const shopper = await logInMember()
    for (const id of [ahead, bySharing, 1]) expect((await shopper.post(receive, { id })).code).not.toBe('0')
  })
})
