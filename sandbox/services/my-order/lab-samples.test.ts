/*
 * Follows the second sample of an order through registration, sending and the report, using the
 * same calls as the buyer. The sample is loaded again after it changes, so the checks see the
 * stored state and not the answer to a save.
 */
import { expect, test } from 'vitest'
import { app } from '../../app'
import { logInMember, origin } from '../../testing'
import { orders, sentTestKitCountOf, labSamples } from '../../world'

const api = '/oms-api/frontapi/myorder'

test('a laboratory sample gets its report after it is sent in, and keeps the name it was registered with', async () => {
  const buyer = await logInMember()
  const orderCode = orders.find((order) => sentTestKitCountOf(order))!.code
  const loadSecondSample = async () => (await buyer.post(`${api}/queryGeneInfoList`, { orderCode })).data.list[1]
  const sample = {
    ...(await loadSecondSample()),
    orderCode,
    name: '林建国',
    code: 'KQ2',
    testTime: '2024-05-01 10:30:00',
  }
  expect(await buyer.post(`${api}/saveGeneInfo`, { ...sample, testTime: '2099-01-01 00:00:00' })).toMatchObject({
    code: '1',
  })
  // The kit code of a sample that is already stored must be refused for another one.
  const [{ code }] = labSamples
  expect(await buyer.post(`${api}/saveGeneInfo`, { ...sample, code })).toMatchObject({ message: '该试剂盒码已被使用' })
  await buyer.post(`${api}/saveGeneInfo`, sample)
  // The different name is sent on purpose: the parcel fields must be saved, but the registered
  // name must stay.
  const sent = { name: '别人', deliveryCompanyId: '2', deliveryExpressNbr: 'W1' }
  await buyer.post(`${api}/saveGeneInfo`, { orderCode, ...(await loadSecondSample()), ...sent })
  expect(await loadSecondSample()).toMatchObject({
    name: '林建国',
    testingStatusStr: '已寄出',
    deliveryExpressNbr: 'W1',
  })

  await app.request(`${origin}/sandbox/samples/${labSamples.at(-1)!.fileCode}/出具报告`, { method: 'POST' })
  const { testingStatusStr, fileUrl } = await loadSecondSample()
  expect(testingStatusStr).toBe('已检测')
  expect((await app.request(fileUrl)).headers.get('content-type')).toBe('application/pdf')
})
