/*
 * Checks the rewards for signing in daily and the coupons of member levels, through the services
 * and with a clock that the test moves itself. Both tests change the sandbox world, so their
 * requests have to run in this order.
 */
import { expect, it } from 'vitest'
import { logInMember } from '../testing'
import { couponsOf, day, moveClock, now, timeText } from '../world'

it('a double tap on the daily sign-in earns points only once, and adds one day to the record', async () => {
  const shopper = await logInMember()
  const loadPointsAndMonth = async () => {
    const { data: account } = await shopper.get('/membra-web/frontapi/myintegral/account/get')
    const { data: month } = await shopper.get('/membra-web/frontapi/mysign/record/get')
    return { points: account.balanceAmount, ...month }
  }
  const signIn = () => shopper.post('/membra-web/frontapi/mysign/record/add')

  // Seven days in a row contain exactly one multiple of 7, whatever record the member starts with.
  for (let days = 0; days < 7; days++) {
    const before = await loadPointsAndMonth()
    expect(before.isSigned).toBe(0)
    // Sends both requests before either is answered; the sum of their amounts shows whether the
    // reward was paid twice.
    const responses = await Promise.all([signIn(), signIn()])
    const won = responses.reduce((sum, { data }) => sum + data.amount, 0)
    const after = await loadPointsAndMonth()
    // A record that grows from 6 to 7 days earns 51 points, and one that grows from 3 to 4 earns
    // 1.
    expect(won).toBe(after.continueSignNum % 7 ? 1 : 51)
    expect(after).toMatchObject({
      points: before.points + won,
      isSigned: 1,
      continueSignNum: before.continueSignNum + 1,
    })
    expect(after.signDayList).toContain(timeText().slice(0, 10))
    moveClock(day)
  }
  // The loop has already moved on to the day after the last sign-in. This second step leaves a
  // whole day without one, which resets the record.
  moveClock(day)
  expect((await loadPointsAndMonth()).continueSignNum).toBe(0)
})

it('the coupons of a member level can be received only by members who have reached it', async () => {
  const shopper = await logInMember()
  const { data: levels } = await shopper.get('/crm-web/frontapi/myvipcenter/level/list')
  const own = levels.findIndex(({ current }: { current: boolean }) => current)
  const codes = []
  for (const { id } of levels) {
    const { data } = await shopper.get('/crm-web/frontapi/myvipcenter/interests/get', { id })
    const response = await shopper.post('/hermes-web/frontapi/common/user/coupon/receive', {
      id: data.coupons[0].hermesId,
    })
    codes.push(response.code === '0')
  }
  // Relies on levels listed from the lowest up: a member at index 1 of 4 gets true, true, false,
  // false.
  expect(codes).toEqual(levels.map((_: unknown, index: number) => index <= own))
  // Changes the world directly, as no order is placed here. A used coupon must still count as
  // received.
  for (const coupon of couponsOf(10001)) coupon.usedAt = now()
  const { data: used } = await shopper.get('/crm-web/frontapi/myvipcenter/interests/get', { id: levels[0].id })
  expect(used.coupons[0]).toMatchObject({ isReceive: 1, canReceive: 0 })
  const { data: centre } = await shopper.get('/hermes-web/frontapi/couponcenter/coupon/list', { limit: 100 })
  expect(centre.filter(({ title }: { title: string }) => /银卡|金卡|铂金|钻石/.test(title))).toEqual([])
})
