/*
 * Tests how a member gives a coupon to a friend by a link, and how friends help to unlock one. A
 * gift goes through three steps: the member creates a share code, the friend proves a mobile
 * number by SMS code, and the id of that proof is exchanged for the coupon. Most checks compare
 * how many coupons both sides can use before and after a step. Several tests expect the friend to
 * start without coupons of the offer, so they must not see those that another test gave.
 */
import { expect, test } from 'vitest'
import type { Coupon } from '@/api/coupon'
import { verificationCodeFor, encrypted, logInOrRegister, logInMember, newShopper, type Shopper } from '../testing'
import { addMemberCoupon, day, moveClock, now } from '../world'

/**
 * Never logs in here. Coupons are received through this shopper, and what arrives is then checked
 * by logging in with the friend's mobile number.
 */
const guest = newShopper()
const friend = '13900000000'
const share = '/social-web/frontapi/common/share'

/** Gives the demo member a coupon that can be given to a friend, and returns its id. */
const addGivableCoupon = () => addMemberCoupon(10001, 3500002).id

/**
 * With `isShareNotified` false, the link exists but the server isn't told that it was sent. This
 * matters because the coupon is locked for its owner only after that notice.
 */
async function shareCouponAsGift(shopper: Shopper, id: number, isShareNotified = true) {
  const { data } = await shopper.post(`${share}/code/add`, { type: 54, platformId: 1, bizValue: id })
  if (isShareNotified) await shopper.post(`${share}/notify/add`, { shareCode: data.shareCode })
  return data.shareCode as string
}

/**
 * The proof is tied to a scene: 14 works for gifts, and a test below expects 15 to be refused. On
 * success, `data.id` of the response is the proof that receiving needs.
 */
async function proveMobile(mobile: string, scene = 14) {
  await guest.post('/membra-web/frontapi/captchas/mobile/add', { mobile: await encrypted(mobile), scene })
  const fields = { mobile: await encrypted(mobile), captchas: verificationCodeFor(mobile) }
  return guest.post('/membra-web/frontapi/captchas/user/get', fields)
}
/**
 * Here `bizValue` is the id of the mobile proof, while in `code/add` it is the id of the coupon.
 */
const receiveSharedCoupon = (shareCode: string, bizValue: string) =>
  guest.post(`${share}/receive`, { bizType: 54, shareCode, bizValue, platformId: 1 })
const proveMobileAndReceiveCoupon = async (shareCode: string, mobile = friend) =>
  receiveSharedCoupon(shareCode, (await proveMobile(mobile)).data.id)

/**
 * Returns how many coupons of offer 3500002 the demo member and the friend can use. Also checks that the wallet shows
 * the same total as the list of coupons.
 */
async function usableCouponCounts() {
  // The order of this array fixes the order of the result: the demo member first, then the friend.
  const shoppers = [await logInMember(), await logInOrRegister(friend)]
  return Promise.all(
    shoppers.map(async (shopper) => {
      // The counts come from the rows of one page, so the limit of 50 must be at least the number
      // of usable coupons.
      const { data, total }: { data: Coupon[]; total?: number } = await shopper.get(
        '/hermes-web/frontapi/mycoupon/coupon/list',
        { canUse: 1, limit: 50 },
      )
      const wallet = await shopper.get('/membra-web/frontapi/mywallet/detail/get')
      expect(wallet.data.discountCouponNum).toBe(total)
      return data.filter(({ hermesId }) => hermesId === 3500002).length
    }),
  )
}

const cancelGiving = (shopper: Shopper, id: number) =>
  shopper.post('/hermes-web/frontapi/mycoupon/give/cancel/update', { id })

test('a coupon that is given to a friend can never be used by both', async () => {
  const shopper = await logInMember()
  // Taken before the coupon is added, so `mine` doesn't include it.
  const [mine] = await usableCouponCounts()
  const id = addGivableCoupon()
  const code = await shareCouponAsGift(shopper, id)
  // While the gift is pending, neither side can use the coupon: the member has `mine`, not `mine +
  // 1`, and the friend has none.
  expect(await usableCouponCounts()).toEqual([mine, 0])

  expect((await proveMobileAndReceiveCoupon(code)).code).toBe('0')
  expect(await usableCouponCounts()).toEqual([mine, 1])
  expect(await proveMobileAndReceiveCoupon(code, '13900000009')).toMatchObject({
    code: '1',
    message: '来晚了，优惠券已经被领取',
  })
  // Once the friend has the coupon, withdrawing must fail and must not bring it back to the
  // member.
  expect((await cancelGiving(shopper, id)).code).not.toBe('0')
  expect(await usableCouponCounts()).toEqual([mine, 1])

  const { data } = await shopper.get('/hermes-web/frontapi/mycoupon/userecord/list', { status: 2 })
  expect(data[0]).toMatchObject({ id, giveStatus: 2, isSupportGive: 0 })
})

test.each([true, false])(
  'a friend can’t receive a coupon by a gift link that was withdrawn; the app had reported the link as sent: %s',
  async (isShareNotified) => {
    const shopper = await logInMember()
    const id = addGivableCoupon()
    const old = await shareCouponAsGift(shopper, id, isShareNotified)
    await cancelGiving(shopper, id)
    // Taken after the withdrawal, so it includes the coupon that came back. That is why the last
    // check expects one less.
    const before = await usableCouponCounts()
    expect((await proveMobileAndReceiveCoupon(old)).message).toContain('赠送已结束')
    // The late notice must not lock the coupon again for a link that no longer works.
    await shopper.post(`${share}/notify/add`, { shareCode: old }) // the app's notice that the old link was sent arrives late
    expect(await usableCouponCounts()).toEqual(before)

    const next = await shareCouponAsGift(shopper, id)
    expect(next).not.toBe(old)
    expect((await proveMobileAndReceiveCoupon(old)).code).toBe('1')
    expect((await proveMobileAndReceiveCoupon(next)).code).toBe('0')
    // This notice arrives after the friend has received the coupon, and must not change who can
    // use it.
    await shopper.post(`${share}/notify/add`, { shareCode: next })
    expect(await usableCouponCounts()).toEqual([before[0] - 1, 1])
  },
)

test('a gift link gives its unused coupon away even if the app hasn’t reported the link as sent', async () => {
  const shopper = await logInMember()
  const before = await usableCouponCounts()
  const code = await shareCouponAsGift(shopper, addGivableCoupon(), false)
  // Without the notice, the member can still use the coupon, hence one more than before. Whoever
  // acts first gets it: the friend by receiving it, or the member by using it.
  expect(await usableCouponCounts()).toEqual([before[0] + 1, 0])
  expect((await proveMobileAndReceiveCoupon(code)).code).toBe('0')
  expect(await usableCouponCounts()).toEqual([before[0], 1])

  const used = addMemberCoupon(10001, 3500002)
  const late = await shareCouponAsGift(shopper, used.id, false)
  // Marks the coupon as used directly in the world, without placing an order. This works only
  // because `addMemberCoupon` returns the stored coupon itself.
  used.usedAt = now()
  expect((await proveMobileAndReceiveCoupon(late)).message).toBe('优惠券已经被使用')
})

test('a gift link stops working after a day, or when its coupon expires', async () => {
  const shopper = await logInMember()
  const before = await usableCouponCounts()
  const coupon = addMemberCoupon(10001, 3500002)
  const code = await shareCouponAsGift(shopper, coupon.id)
  // Moves the clock by exactly one day, so the test also fixes the boundary: the link has already
  // ended at that moment.
  moveClock(day)
  expect((await proveMobileAndReceiveCoupon(code)).code).toBe('1')
  // The lock ends together with the link, so the member can use the coupon again and share it
  // anew.
  expect(await usableCouponCounts()).toEqual([before[0] + 1, 0])

  const next = await shareCouponAsGift(shopper, coupon.id)
  // An end time equal to the current time already counts as expired. The new link is still fresh,
  // so the refusal can only come from the coupon.
  coupon.endTime = now()
  expect((await proveMobileAndReceiveCoupon(next)).code).toBe('253505')
})

test('an SMS code lets a friend receive one coupon, even if the request is repeated', async () => {
  const shopper = await logInMember()
  const [first, second] = [
    await shareCouponAsGift(shopper, addGivableCoupon()),
    await shareCouponAsGift(shopper, addGivableCoupon()),
  ]
  // Neither value was returned by a mobile check, so neither may stand in for a proof.
  for (const forged of ['10002', '']) expect((await receiveSharedCoupon(first, forged)).code).toBe('1')
  expect((await proveMobile(friend, 15)).code).toBe('1')

  const { id } = (await proveMobile(friend)).data
  // Repeating the same request succeeds again, as after a lost response, but the count below shows
  // that only one coupon was added.
  const responses = [await receiveSharedCoupon(first, id), await receiveSharedCoupon(first, id)]
  expect(responses.map(({ code }) => code)).toEqual(['0', '0'])
  expect((await usableCouponCounts())[1]).toBe(1)
  // The proof was spent on the first coupon and can't fetch another.
  expect((await receiveSharedCoupon(second, id)).code).toBe('1')
})

test('members can’t give away other members’ coupons, nor coupons that they were given', async () => {
  const [shopper, other] = [await logInMember(), await logInOrRegister(friend)]
  const id = addGivableCoupon()
  const createShareCode = (visitor: Shopper, bizValue: number) =>
    visitor.post(`${share}/code/add`, { type: 54, bizValue })
  for (const visitor of [guest, other]) expect((await createShareCode(visitor, id)).code).toBe('1')
  const code = { bizType: 54, bizValue: id, page: 'pages/main/wx-share-page' }
  // A QR code is another way to share a coupon, so ownership must be checked there, too.
  expect((await other.post('/api/weixin/getQrImgBase64', code)).code).toBe('1')

  await proveMobileAndReceiveCoupon(await shareCouponAsGift(shopper, id))
  const { data } = await other.get('/hermes-web/frontapi/mycoupon/coupon/list', { canUse: 1 })
  // The list is sorted with the newest first, so the first row is the coupon that was just
  // received.
  expect(data[0].isSupportGive).toBe(0)
  expect((await createShareCode(other, data[0].id)).code).toBe('1')
})

test('a coupon is unlocked by two friends, each of whom can help only once', async () => {
  const shopper = await logInMember()
  const offer = { hermesId: 3500024 }
  const loadHelpInfo = async () => (await shopper.get('/hermes-web/frontapi/couponhelp/info/get', offer)).data
  const loadRunningHelpCount = async () => (await shopper.get('/hermes-web/frontapi/couponhelp/record/count/get')).data
  const { id } = await loadHelpInfo()
  // Loading the offer twice must return the same request for help. It doesn't count as running
  // until it is shared, as the count of 1 below shows.
  expect([(await loadHelpInfo()).id, await loadRunningHelpCount()]).toEqual([id, 0])

  const bizValue = JSON.stringify({ ...offer, couponHelpRecordId: id })
  const friends = [
    await logInOrRegister(friend),
    await logInOrRegister('13900000008'),
    await logInOrRegister('13900000009'),
  ]
  expect((await friends[0].post(`${share}/code/add`, { type: 55, bizValue })).code).toBe('1')
  const { shareCode } = (await shopper.post(`${share}/code/add`, { type: 55, bizValue })).data
  expect(await loadRunningHelpCount()).toBe(1)
  const shown = JSON.parse((await guest.get(`${share}/param/get`, { shareCode })).data.bizValue)
  expect(shown).toMatchObject({ nickname: '小满', headPicUrl: expect.any(String) })

  const helpFriend = async (visitor: Shopper) =>
    (await visitor.post(`${share}/receive`, { bizType: 55, shareCode })).code
  const codes = []
  // The visits run one after another because each result depends on those before. The owner is
  // refused, the first friend helps once and is refused the second time, the second friend
  // completes the request, and the third comes too late.
  for (const visitor of [shopper, friends[0], friends[0], friends[1], friends[2]]) codes.push(await helpFriend(visitor))
  expect(codes).toEqual(['1', '0', '1', '0', '1'])
  expect(await loadHelpInfo()).toMatchObject({ items: [{}, {}] })
  const { data } = await shopper.get('/hermes-web/frontapi/couponhelp/record/list', { limit: 10, page: 1 })
  expect(data[0]).toMatchObject({ id, status: 2, leftNum: 0 })
  // The last help needed also gives the member the coupon, with no separate request to receive it.
  const detail = await shopper.get('/hermes-web/frontapi/couponcenter/coupon/get', offer)
  expect(detail.data).toMatchObject({ isReceive: 1, canReceive: 0 })
})
