import { expect, it } from 'vitest'
import { app } from '../../app'
import { join, origin } from '../../testing'
import { showcase } from '../../world'

it('whoever waits for sold-out goods is told once when they are back, at no other number than the own', async () => {
  const mobile = '13912340005'
  const shopper = await join(mobile)
  const [notice, ids] = ['/back-product-web/frontapi/productarrivalnotice/imStockAlarm', showcase.soldOut]
  const stock = async () =>
    (await shopper.get('/social-web/frontapi/searchresult/mp/pricestock/list', { ids })).data[0].stockNum
  const ask = (pushMobile: string) =>
    shopper.post(`${notice}/add`, {
      merchantProductId: ids,
      pushList: [
        { pushType: 1, pushMobile, isAvailable: 1 },
        { pushType: 3, isAvailable: 1 },
      ],
    })
  const unread = async () => (await shopper.get('/social-web/frontapi/news/summary/get')).data.unReadMsgCount
  const before = await unread()

  expect(await stock()).toBe(0)
  expect((await ask('13800000000')).code).not.toBe('0')
  expect((await ask(mobile)).code).toBe('0')
  expect((await shopper.get(`${notice}/list`, { mpId: ids })).data[1].isAvailable).toBe(1)

  for (let time = 0; time < 2; time++)
    await app.request(`${origin}/sandbox/arrivals/${ids}/补货并通知`, { method: 'POST' })
  expect(await stock()).toBeGreaterThan(0)
  expect(await unread()).toBe(before + 1)
  expect((await shopper.get(`${notice}/list`, { mpId: ids })).data[1].isAvailable).toBe(0)
})
