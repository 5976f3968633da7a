import { expect, test } from 'vitest'
import { join, member, newShopper, type Shopper } from '../testing'
import { offersOf, openOffers, orders } from '../world'

const help = '/hermes-web/frontapi/orderhelping'

test('friends can each help once with a paid order, and the last one earns the buyer points', async () => {
  const buyer = await member()
  const order = orders.find((order) => openOffers(order).some(({ type }) => type === 3200))!
  const [{ orderCode }] = openOffers(order)
  const offer = offersOf(order).find(({ type }) => type === 3200)!
  const points = async () => (await buyer.get('/membra-web/frontapi/mywallet/detail/get')).data.integration
  const before = await points()

  expect((await buyer.get(`${help}/share/get`, { orderCode })).data).toMatchObject({ isSelf: 1, status: 0 })
  expect(await buyer.post(`${help}/record/add`, { orderCode })).toMatchObject({ message: '不能参加自己发起的活动' })
  for (let friend = 1; friend <= offer.friends; friend++) {
    expect(await points()).toBe(before)
    const shopper = await join(`1391235000${friend}`)
    expect(await shopper.post(`${help}/record/add`, { orderCode })).toMatchObject({ code: '0' })
    expect(await shopper.post(`${help}/record/add`, { orderCode })).toMatchObject({ message: '您已经参加过了' })
  }
  expect(await points()).toBe(before + offer.forBuyer)
  const statusFor = async (shopper: Shopper) => (await shopper.get(`${help}/share/get`, { orderCode })).data.status
  const statuses = [buyer, await join('13912350001'), newShopper()].map(statusFor)
  expect(await Promise.all(statuses), 'who comes too late hasn’t helped').toEqual([1, 1, 2])
})
