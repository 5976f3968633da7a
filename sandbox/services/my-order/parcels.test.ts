/*
 * Checks how parcels and riders move on as the sandbox clock is moved, and who may see them. The
 * orders come from the sandbox's own data, picked by firstSentOrderCode or by status, and are read
 * through the services of a logged-in buyer. The tests compare states before and after a move of
 * the clock instead of expecting fixed times.
 */
import { expect, test } from 'vitest'
import type { OrderRecord } from '@/api/my-order'
import { app } from '../../app'
import { logInOrRegister, logInMember, origin } from '../../testing'
import { day, hour, moveClock, orders } from '../../world'

const api = '/oms-api/frontapi'
/**
 * Looks only at the first part of each order. With true it must have delivery 22, with false any
 * other delivery, and in both cases it must be sent and not go to a pickup point.
 */
const firstSentOrderCode = (isByRider: boolean) =>
  orders.findLast(
    ({ memberId, status, parts: [{ sentAt, deliveryId, pickupPoint }] }) =>
      memberId === 10001 && status === 1060 && !!sentAt && !pickupPoint && (deliveryId === 22) === isByRider,
  )!.code

test('a parcel’s tracking advances with the time, and only its buyer can see it', async () => {
  const buyer = await logInMember()
  const orderCode = firstSentOrderCode(false)
  const [{ packageCode }] = (await buyer.get(`${api}/myorder/package/list`, { orderCode })).data
  const loadTrack = async () => (await buyer.get(`${api}/myorderlogistics/order/logistics/get`, { packageCode })).data
  const before = await loadTrack()
  moveClock(3 * day)
  const after = await loadTrack()
  // The parcel has arrived within the three days, which changes its type from 2 to 3.
  expect([before.deliveryType, after.deliveryType]).toEqual([2, 3])
  // New events of the parcel are added above the earlier ones, which stay the same.
  expect(after.detailVOList.slice(-before.detailVOList.length)).toEqual(before.detailVOList)
  // The order's header must say the same as the newest tracking event.
  expect((await buyer.get(`${api}/myorder/detail/get`, { orderCode })).data.headerVO.delivery).toEqual({
    describe: after.detailVOList[0].remark,
    packageStatusStr: after.deliveryRemark,
  })

  const stranger = await logInOrRegister('13912350001')
  // The calls read different parameters, so each gets both codes. A refusal then comes from the
  // missing access and not from a missing parameter.
  for (const call of ['myorderlogistics/order/logistics/get', 'myrider/info/get', 'myorder/package/list'])
    expect(await stranger.get(`${api}/${call}`, { packageCode, orderCode })).toMatchObject({ code: '1' })
})

test('an order that was shipped later than the clock now shows stays in the order list', async () => {
  const buyer = await logInMember()
  const [paid] = orders.filter(({ memberId, status, groupCode }) => memberId === 10001 && status === 1050 && !groupCode)
  // Shipping in a week's time and then setting the clock back leaves a parcel whose sending still
  // lies ahead.
  moveClock(7 * day)
  await app.request(`${origin}/sandbox/orders/${paid.code}/发货`, { method: 'POST' })
  await app.request(`${origin}/sandbox/clock/now/恢复当前时间`, { method: 'POST' })
  const { data } = await buyer.get(`${api}/myorder/query/list`, { itemsPerPage: 100 })
  const sent = data.find(({ orderCode }: OrderRecord) => orderCode === paid.code)
  expect(sent.deliveryVO).toMatchObject({ deliveryStatus: 2, deliveryStatusStr: '已发货' })
})

test('the rider comes closer until the order is delivered', async () => {
  const buyer = await logInMember()
  const orderCode = firstSentOrderCode(true)
  const [{ packageCode }] = (await buyer.get(`${api}/myorder/package/list`, { orderCode })).data
  const loadRiderAndDestination = async () =>
    (await buyer.get(`${api}/myrider/info/get`, { packageCode, orderCode })).data
  const distanceToDestination = ({ rider, destination }: Awaited<ReturnType<typeof loadRiderAndDestination>>) =>
    Math.hypot(rider.lat - destination.lat, rider.lng - destination.lng)
  const before = distanceToDestination(await loadRiderAndDestination())
  // Ten minutes later the rider must still be on the way, or there would be no position to
  // compare.
  moveClock(hour / 6)
  expect(distanceToDestination(await loadRiderAndDestination())).toBeLessThan(before)
  moveClock(hour)
  // After the delivery there are no places left to show, and the service answers with an empty
  // object.
  expect(await loadRiderAndDestination()).toEqual({})
})
