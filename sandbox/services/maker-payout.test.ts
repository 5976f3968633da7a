import { expect, test } from 'vitest'
import { app } from '../app'
import { join, member, type Shopper } from '../testing'
import { addTransaction, makerPapers, members } from '../world'

const cashOut = (maker: Shopper, cashOutAmount: unknown) =>
  maker.post('/agent-web/api/makerApi/cashOut', { cashOutAmount })
const totals = async (maker: Shopper) => (await maker.post('/agent-web/makerOrder/countCom')).data[0]

test('of two simultaneous withdrawals that together exceed the balance, one is refused', async () => {
  const phones = [await member(), await member()]
  const { balanceAmount: before, cashingOutAmount: onWay } = await totals(phones[0])
  const most = Math.ceil(before * 60) / 100
  const responses = await Promise.all(phones.map((phone) => cashOut(phone, most)))
  expect(responses.map(({ code }) => code).toSorted()).toEqual(['0', '1'])
  const after = await totals(phones[0])
  expect(after.balanceAmount).toBeCloseTo(before - most)
  expect(after.cashingOutAmount).toBeCloseTo(onWay + most)
  for (const wrong of [0, -1, '1.001', 'x', 1e9]) expect((await cashOut(phones[0], wrong)).code).toBe('1')
})

test('makers have to sign the withdrawal agreement before their first withdrawal, each for themselves', async () => {
  const { id, mobile } = members.find(({ makerNum }) => makerNum === '800001')!
  addTransaction({ memberId: id, account: 'maker', move: 'earn', amount: 5000, reason: '订单收入' })
  const maker = await join(mobile)
  expect((await cashOut(maker, 10)).message).toBe('请先签约提现协议')

  const { data: address } = await maker.post('/membra-web/allinpay/signAcctProtocol', { id: 10001, type: 'C' })
  const sign = async (key: string) =>
    (await app.request('/payment-web/agreement', { method: 'POST', body: new URLSearchParams({ key }) })).text()
  expect(await sign('guessed')).toContain('签约已失效')
  expect(await sign(new URL(address).searchParams.get('key')!)).toContain('签约成功')
  expect(makerPapers.filter(({ signedAt }) => signedAt).map(({ memberId }) => memberId)).toEqual([10001, id])
  expect((await cashOut(maker, 10)).code).toBe('0')
  const { data: records } = await maker.post('/fintra-web/cashOut/listRecordsPage', { filters: { auditStatus: '11' } })
  expect(records).toMatchObject([{ cashAmount: 10 }])
})
