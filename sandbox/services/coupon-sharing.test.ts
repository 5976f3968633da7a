import { expect, test } from 'vitest'
import type { Coupon } from '@/api/coupon'
import { codeFor, encrypted, join, member, newShopper, type Shopper } from '../testing'
import { addCoupon, day, moveClock, now } from '../world'

const guest = newShopper()
const friend = '13900000000'
const share = '/social-web/frontapi/common/share'

/** Gives the demo member a coupon that can be given to a friend, and returns its id. */
const newCoupon = () => addCoupon(10001, 3500002).id

async function give(shopper: Shopper, id: number, isShareNotified = true) {
  const { data } = await shopper.post(`${share}/code/add`, { type: 54, platformId: 1, bizValue: id })
  if (isShareNotified) await shopper.post(`${share}/notify/add`, { shareCode: data.shareCode })
  return data.shareCode as string
}

async function prove(mobile: string, scene = 14) {
  await guest.post('/membra-web/frontapi/captchas/mobile/add', { mobile: await encrypted(mobile), scene })
  const fields = { mobile: await encrypted(mobile), captchas: codeFor(mobile) }
  return guest.post('/membra-web/frontapi/captchas/user/get', fields)
}
const receive = (shareCode: string, bizValue: string) =>
  guest.post(`${share}/receive`, { bizType: 54, shareCode, bizValue, platformId: 1 })
const proveAndReceive = async (shareCode: string, mobile = friend) => receive(shareCode, (await prove(mobile)).data.id)

/**
 * Returns how many coupons of offer 3500002 the demo member and the friend can use. Also checks that the wallet shows
 * the same total as the list of coupons.
 */
async function usableCouponCounts() {
  const shoppers = [await member(), await join(friend)]
  return Promise.all(
    shoppers.map(async (shopper) => {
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

const withdraw = (shopper: Shopper, id: number) =>
  shopper.post('/hermes-web/frontapi/mycoupon/give/cancel/update', { id })

test('a coupon that is given to a friend can never be used by both', async () => {
  const shopper = await member()
  const [mine] = await usableCouponCounts()
  const id = newCoupon()
  const code = await give(shopper, id)
  expect(await usableCouponCounts()).toEqual([mine, 0])

  expect((await proveAndReceive(code)).code).toBe('0')
  expect(await usableCouponCounts()).toEqual([mine, 1])
  expect(await proveAndReceive(code, '13900000009')).toMatchObject({ code: '1', message: '来晚了，优惠券已经被领取' })
  expect((await withdraw(shopper, id)).code).not.toBe('0')
  expect(await usableCouponCounts()).toEqual([mine, 1])

  const { data } = await shopper.get('/hermes-web/frontapi/mycoupon/userecord/list', { status: 2 })
  expect(data[0]).toMatchObject({ id, giveStatus: 2, isSupportGive: 0 })
})

test.each([true, false])(
  'a friend can’t receive a coupon by a gift link that was withdrawn; the app had reported the link as sent: %s',
  async (isShareNotified) => {
    const shopper = await member()
    const id = newCoupon()
    const old = await give(shopper, id, isShareNotified)
    await withdraw(shopper, id)
    const before = await usableCouponCounts()
    expect((await proveAndReceive(old)).message).toContain('赠送已结束')
    await shopper.post(`${share}/notify/add`, { shareCode: old }) // this notice about the old link arrives late
    expect(await usableCouponCounts()).toEqual(before)

    const next = await give(shopper, id)
    expect(next).not.toBe(old)
    expect((await proveAndReceive(old)).code).toBe('1')
    expect((await proveAndReceive(next)).code).toBe('0')
    await shopper.post(`${share}/notify/add`, { shareCode: next })
    expect(await usableCouponCounts()).toEqual([before[0] - 1, 1])
  },
)

test('a gift link gives its unused coupon away even if the app hasn’t reported the link as sent', async () => {
  const shopper = await member()
  const before = await usableCouponCounts()
  const code = await give(shopper, newCoupon(), false)
  expect(await usableCouponCounts()).toEqual([before[0] + 1, 0])
  expect((await proveAndReceive(code)).code).toBe('0')
  expect(await usableCouponCounts()).toEqual([before[0], 1])

  const used = addCoupon(10001, 3500002)
  const late = await give(shopper, used.id, false)
  used.usedAt = now()
  expect((await proveAndReceive(late)).message).toBe('优惠券已经被使用')
})

test('a gift link stops working after a day, or when its coupon expires', async () => {
  const shopper = await member()
  const before = await usableCouponCounts()
  const coupon = addCoupon(10001, 3500002)
  const code = await give(shopper, coupon.id)
  moveClock(day)
  expect((await proveAndReceive(code)).code).toBe('1')
  expect(await usableCouponCounts()).toEqual([before[0] + 1, 0])

  const next = await give(shopper, coupon.id)
  coupon.endTime = now()
  expect((await proveAndReceive(next)).code).toBe('253505')
})

test('an SMS code lets a friend receive one coupon, even if the request is repeated', async () => {
  const shopper = await member()
  const [first, second] = [await give(shopper, newCoupon()), await give(shopper, newCoupon())]
  for (const forged of ['10002', '']) expect((await receive(first, forged)).code).toBe('1')
  expect((await prove(friend, 15)).code).toBe('1')

  const { id } = (await prove(friend)).data
  const responses = [await receive(first, id), await receive(first, id)]
  expect(responses.map(({ code }) => code)).toEqual(['0', '0'])
  expect((await usableCouponCounts())[1]).toBe(1)
  expect((await receive(second, id)).code).toBe('1')
})

test('members can’t give away other members’ coupons, nor coupons that they were given', async () => {
  const [shopper, other] = [await member(), await join(friend)]
  const id = newCoupon()
  const shareIt = (who: Shopper, bizValue: number) => who.post(`${share}/code/add`, { type: 54, bizValue })
  for (const who of [guest, other]) expect((await shareIt(who, id)).code).toBe('1')
  const code = { bizType: 54, bizValue: id, page: 'pages/main/wx-share-page' }
  expect((await other.post('/api/weixin/getQrImgBase64', code)).code).toBe('1')

  await proveAndReceive(await give(shopper, id))
  const { data } = await other.get('/hermes-web/frontapi/mycoupon/coupon/list', { canUse: 1 })
  expect(data[0].isSupportGive).toBe(0)
  expect((await shareIt(other, data[0].id)).code).toBe('1')
})

test('a coupon is unlocked by two friends, each of whom can help only once', async () => {
  const shopper = await member()
  const offer = { hermesId: 3500024 }
  const info = async () => (await shopper.get('/hermes-web/frontapi/couponhelp/info/get', offer)).data
  const count = async () => (await shopper.get('/hermes-web/frontapi/couponhelp/record/count/get')).data
  const { id } = await info()
  expect([(await info()).id, await count()]).toEqual([id, 0])

  const bizValue = JSON.stringify({ ...offer, couponHelpRecordId: id })
  const friends = [await join(friend), await join('13900000008'), await join('13900000009')]
  expect((await friends[0].post(`${share}/code/add`, { type: 55, bizValue })).code).toBe('1')
  const { shareCode } = (await shopper.post(`${share}/code/add`, { type: 55, bizValue })).data
  expect(await count()).toBe(1)
  const shown = JSON.parse((await guest.get(`${share}/param/get`, { shareCode })).data.bizValue)
  expect(shown).toMatchObject({ nickname: '小满', headPicUrl: expect.any(String) })

  const help = async (who: Shopper) => (await who.post(`${share}/receive`, { bizType: 55, shareCode })).code
  const codes = []
  for (const who of [shopper, friends[0], friends[0], friends[1], friends[2]]) codes.push(await help(who))
  expect(codes).toEqual(['1', '0', '1', '0', '1'])
  expect(await info()).toMatchObject({ items: [{}, {}] })
  const { data } = await shopper.get('/hermes-web/frontapi/couponhelp/record/list', { limit: 10, page: 1 })
  expect(data[0]).toMatchObject({ id, status: 2, leftNum: 0 })
  const detail = await shopper.get('/hermes-web/frontapi/couponcenter/coupon/get', offer)
  expect(detail.data).toMatchObject({ isReceive: 1, canReceive: 0 })
})
