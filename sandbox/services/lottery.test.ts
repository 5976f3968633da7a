import { expect, it } from 'vitest'
import { member, newShopper } from '../testing'
import { lotteries } from '../world'

const guest = newShopper()

const pointsOf = async (shopper: typeof guest) =>
  (await shopper.get('/membra-web/frontapi/mywallet/detail/get')).data.integration

it('a lottery draw is free once a day, and the next one costs points only if the shopper has agreed', async () => {
  const shopper = await member()
  const [{ id: hermesId, cost, awards, consolation }] = lotteries
  const draw = (isPointExchange: number) =>
    shopper.post('/hermes-web/frontapi/lottery/post', { hermesId, isPointExchange })
  const gain = ({ awardId }: { awardId: number }) => {
    const { type, points = 0 } = awards.find(({ id }) => id === awardId)!
    return type === 4 ? consolation : points
  }
  const before = await pointsOf(shopper)
  const free = (await draw(1)).data
  expect(await pointsOf(shopper)).toBe(before + gain(free))
  expect((await draw(0)).code).not.toBe('0')
  const paid = (await draw(1)).data
  expect(await pointsOf(shopper)).toBe(before + gain(free) - cost + gain(paid))
  const { data } = await shopper.get('/hermes-web/frontapi/lottery/get', { hermesId })
  expect(data.userAccount).toMatchObject({ lotteryNum: 0, point: await pointsOf(shopper) })
})
