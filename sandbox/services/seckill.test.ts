// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { newShopper } from '../testing'
import { moveClock, now, seckills } from '../world'

const guest = newShopper()
beforeEach(() => guest.post('/sandbox/control/reset'))

it('a seckill ends at its hour: price, tag and list change together', async () => {
  const [running, next] = seckills()
  const price = async (ids: number) =>
    (await guest.get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids })).data[0]
  const mpId = running.productIds.find((id) => !next.productIds.includes(id))!
  expect((await price(mpId)).hermesPriceTag).toBe('秒杀价')
  moveClock(running.endTime - now() + 1000)
  expect((await price(mpId)).hermesPriceTag).not.toBe('秒杀价')
  const [slot] = (await guest.get('/hermes-web/frontapi/seckill/time/list')).data
  const goods = (await guest.get('/hermes-web/frontapi/seckill/mp/list', { time: slot.time })).data
  expect(goods.map((row: { mpId: number }) => row.mpId)).not.toContain(mpId)
})
