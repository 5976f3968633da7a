/*
 * Tests that makers can't withdraw more than their balance, nor anything before they have signed
 * the agreement. Requests go through the app, while the earning is added and the signatures are
 * checked directly in the sandbox world. The second test follows the required order: refusal,
 * link, signature, withdrawal, record.
 */
import { expect, test } from 'vitest'
import { app } from '../app'
import { logInOrRegister, logInMember, type Shopper } from '../testing'
import { addTransaction, makerPapers, members } from '../world'

const requestWithdrawal = (maker: Shopper, cashOutAmount: unknown) =>
  maker.post('/agent-web/api/makerApi/cashOut', { cashOutAmount })
const loadTotals = async (maker: Shopper) => (await maker.post('/agent-web/makerOrder/countCom')).data[0]

test('of two simultaneous withdrawals that together exceed the balance, one is refused', async () => {
  const phones = [await logInMember(), await logInMember()]
  const { balanceAmount: before, cashingOutAmount: onWay } = await loadTotals(phones[0])
  // This is 60% of the balance, rounded up to a cent. A balance of 100 gives 60, so one withdrawal
  // fits and two don't.
  const maxAmount = Math.ceil(before * 60) / 100
  const responses = await Promise.all(phones.map((phone) => requestWithdrawal(phone, maxAmount)))
  expect(responses.map(({ code }) => code).toSorted()).toEqual(['0', '1'])
  const after = await loadTotals(phones[0])
  expect(after.balanceAmount).toBeCloseTo(before - maxAmount)
  expect(after.cashingOutAmount).toBeCloseTo(onWay + maxAmount)
  // Zero, a negative amount, a fraction of a cent, text and a sum above the balance must each be
  // refused.
  for (const wrong of [0, -1, '1.001', 'x', 1e9]) expect((await requestWithdrawal(phones[0], wrong)).code).toBe('1')
})

test('makers have to sign the withdrawal agreement before their first withdrawal, each for themselves', async () => {
  const { id, mobile } = members.find(({ makerNum }) => makerNum === '800001')!
  addTransaction({ memberId: id, account: 'maker', move: 'earn', amount: 5000, reason: '订单收入' })
  const maker = await logInOrRegister(mobile)
  expect((await requestWithdrawal(maker, 10)).message).toBe('请先签约提现协议')

  // The id sent here belongs to another member. The list of signers below proves that the
  // logged-in maker signed instead.
  const { data: url } = await maker.post('/membra-web/allinpay/signAcctProtocol', { id: 10001, type: 'C' })
  const signAgreement = async (key: string) =>
    (await app.request('/payment-web/agreement', { method: 'POST', body: new URLSearchParams({ key }) })).text()
  expect(await signAgreement('guessed')).toContain('签约已失效')
  expect(await signAgreement(new URL(url).searchParams.get('key')!)).toContain('签约成功')
  expect(makerPapers.filter(({ signedAt }) => signedAt).map(({ memberId }) => memberId)).toEqual([10001, id])
  expect((await requestWithdrawal(maker, 10)).code).toBe('0')
  const { data: records } = await maker.post('/fintra-web/cashOut/listRecordsPage', { filters: { auditStatus: '11' } })
  expect(records).toMatchObject([{ cashAmount: 10 }])
})
