// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { member, newShopper, origin, type Shopper } from '../testing'
import { goodsNamed } from '../world'

const path = '/frontier-trade-web/frontapi/checkout'
const cashier = '/frontier-trade-web/frontapi/cashier'
const pan = () => goodsNamed('麦饭石不粘平底锅').skus[0].id

beforeEach(() => newShopper().post('/sandbox/control/reset'))

const open = async (shopper: Shopper, storeMpId = pan(), own: object = {}) =>
  shopper.post(`${path}/initorder/post`, { businessType: 10, mpList: [{ storeMpId, num: 1 }], ...own })
const submit = (shopper: Shopper, { sessionId }: { sessionId: string }, sign?: string) =>
  shopper.post(`${path}/submitorder/post`, { sessionId, sign })

async function payAs(shopper: Shopper, orderCode: string, outcome: string) {
  const returnUrl = `${origin}/#/order-confirm/cashier?orderCode=${orderCode}`
  const { data } = await shopper.post(`${cashier}/pay/add`, { orderCode, paymentConfigId: 1, returnUrl })
  const page = new URL(data.paymentMessage.od)
  const fields = new URLSearchParams({ ...Object.fromEntries(page.searchParams), outcome })
  const { app } = await import('../app')
  const back = await app.request(page.href, {
    method: 'POST',
    body: fields.toString(),
    headers: { 'content-type': 'application/x-www-form-urlencoded' },
  })
  expect(back.headers.get('location')).toBe(returnUrl)
  return data.orderCodeInner as string
}
const statusOf = async (shopper: Shopper, orderCode: string, opayOrderCode: string) => {
  const data = JSON.stringify({ data: { orderCode, opayOrderCode } })
  return (await shopper.post(`${cashier}/result/get`, { data })).data?.payStatus
}

test('an order counts as paid when the provider says so, whatever the shopper brings back', async () => {
  const shopper = await member()
  const record = (await open(shopper)).data
  const { orderCode, orderAmount } = (await submit(shopper, record)).data
  expect(orderAmount).toBe(record.finalAmount)
  expect((await shopper.post(`${cashier}/gateway/get`, { orderCode })).data.orderAmount).toBe(orderAmount)

  const cancelled = await payAs(shopper, orderCode, 'cancel')
  expect(await statusOf(shopper, orderCode, cancelled)).toBe(1)
  const other = (await submit(shopper, (await open(shopper)).data)).data.orderCode
  const paid = await payAs(shopper, orderCode, 'success')
  expect(await statusOf(shopper, orderCode, paid)).toBe(2)
  expect(await statusOf(shopper, other, paid)).toBe(1)
  expect((await shopper.post(`${cashier}/gateway/get`, { orderCode })).data.orderAmount).toBe(0)
})
