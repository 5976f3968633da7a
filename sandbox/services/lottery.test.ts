/*
 * Follows the points of one member through a free draw, a refused one and a paid one. Prizes are
 * random, so the expected balance is worked out from each award that was drawn.
 */
import { expect, it } from 'vitest'
import { logInMember, newShopper } from '../testing'
import { lotteries } from '../world'

const guest = newShopper()

const loadPointsOf = async (shopper: typeof guest) =>
  (await shopper.get('/membra-web/frontapi/mywallet/detail/get')).data.integration

it('a lottery draw is free once a day, and the next one costs points only if the shopper has agreed', async () => {
  const shopper = await logInMember()
  const [{ id: hermesId, cost, awards, consolation }] = lotteries
  const drawPrize = (isPointExchange: number) =>
    shopper.post('/hermes-web/frontapi/lottery/post', { hermesId, isPointExchange })
  // Type 4 is a miss, which pays the consolation points instead of a prize.
  const pointsWonBy = ({ awardId }: { awardId: number }) => {
    const { type, points = 0 } = awards.find(({ id }) => id === awardId)!
    return type === 4 ? consolation : points
  }
  const before = await loadPointsOf(shopper)
  // Agrees to pay although a free draw is left, and the balance shows that nothing was charged.
  const free = (await drawPrize(1)).data
  expect(await loadPointsOf(shopper)).toBe(before + pointsWonBy(free))
  expect((await drawPrize(0)).code).not.toBe('0')
  const paid = (await drawPrize(1)).data
  expect(await loadPointsOf(shopper)).toBe(before + pointsWonBy(free) - cost + pointsWonBy(paid))
  const { data } = await shopper.get('/hermes-web/frontapi/lottery/get', { hermesId })
  expect(data.userAccount).toMatchObject({ lotteryNum: 0, point: await loadPointsOf(shopper) })
})
