/*
 * Plays the whole course of a helping offer through the services: the buyer, then as many friends
 * as the offer needs, then a latecomer. The steps share one order in the sandbox world, so each
 * request builds on the participants left by the earlier ones.
 */
import { expect, test } from 'vitest'
import { logInOrRegister, logInMember, newShopper, type Shopper } from '../testing'
import { sharingOffersOf, openSharingOffersOf, orders } from '../world'

const helpPath = '/hermes-web/frontapi/orderhelping'

test('friends can each help once with a paid order, and the last one earns the buyer points', async () => {
  const buyer = await logInMember()
  const order = orders.find((order) => openSharingOffersOf(order).some(({ type }) => type === 3200))!
  const [{ orderCode }] = openSharingOffersOf(order)
  const offer = sharingOffersOf(order).find(({ type }) => type === 3200)!
  const loadPoints = async () => (await buyer.get('/membra-web/frontapi/mywallet/detail/get')).data.integration
  const before = await loadPoints()

  expect((await buyer.get(`${helpPath}/share/get`, { orderCode })).data).toMatchObject({ isSelf: 1, status: 0 })
  expect(await buyer.post(`${helpPath}/record/add`, { orderCode })).toMatchObject({ message: '不能参加自己发起的活动' })
  for (let friend = 1; friend <= offer.friends; friend++) {
    // Checked at the start of every round, this proves that no points arrive while a friend is
    // still needed.
    expect(await loadPoints()).toBe(before)
    const shopper = await logInOrRegister(`1391235000${friend}`)
    expect(await shopper.post(`${helpPath}/record/add`, { orderCode })).toMatchObject({ code: '0' })
    // In the last round the offer is already full, yet a repeat must still be answered as a
    // repeat, not as too late.
    expect(await shopper.post(`${helpPath}/record/add`, { orderCode })).toMatchObject({ message: '您已经参加过了' })
  }
  expect(await loadPoints()).toBe(before + offer.forBuyer)
  const loadShareStatus = async (shopper: Shopper) =>
    (await shopper.get(`${helpPath}/share/get`, { orderCode })).data.status
  // The buyer and the first friend see 1; a shopper who never joined sees 2.
  const statuses = [buyer, await logInOrRegister('13912350001'), newShopper()].map(loadShareStatus)
  expect(await Promise.all(statuses), 'who comes too late hasn’t helped').toEqual([1, 1, 2])
})
