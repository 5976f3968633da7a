/*
 * Tests withdrawals of commission and the accounts that receive them. The first test sends
 * competing, malformed and foreign requests and compares the balance before and after. The second
 * adds two accounts, checks that their private numbers are masked, and deletes the default one.
 */
import { expect, test } from 'vitest'
import { logInOrRegister, logInMember } from '../testing'

const channels = '/fintra-web/frontapi/receiptchannel'
const withdrawal = '/fintra-web/frontapi/withdrawal'

test('withdrawals never exceed the balance, even by a double tap, and go only to the member’s own accounts', async () => {
  const owner = await logInMember()
  const loadBalance = async () => (await owner.get(`${withdrawal}/balance/get`)).data
  const [channel] = (await owner.get(`${channels}/get`)).data
  expect(channel.accountNo).toBe('138****0000')
  const before = await loadBalance()
  const requestWithdrawal = async (amount: string | number, channelId = channel.id, shopper = owner) =>
    (await shopper.post(`${withdrawal}/apply/add`, { type: 1, channelId, amount })).code

  // Takes 80% of the balance, so one withdrawal fits but two don't: from 100 yuan, two would need
  // 160. Rounding down to whole cents matters because the service refuses a third decimal.
  const maxAmount = Math.floor(before * 0.8 * 100) / 100
  // Both requests start before either is answered, as in a double tap. Either may win, so the test
  // counts the successes.
  const codes = await Promise.all([requestWithdrawal(maxAmount), requestWithdrawal(maxAmount)])
  expect(codes.filter((code) => code === '0')).toHaveLength(1)
  // Subtracting decimals can leave a tiny binary error, so the comparison is approximate.
  expect(await loadBalance()).toBeCloseTo(before - maxAmount, 2)
  // The last amount is well formed but above the limit of 9,999.99 yuan.
  for (const amount of [0, -5, 1.234, 'abc', 10_000]) expect(await requestWithdrawal(amount)).not.toBe('0')
  // The channel belongs to `owner`, so another member must not be able to withdraw to it.
  expect(await requestWithdrawal(1, channel.id, await logInOrRegister('13700000001'))).not.toBe('0')
  expect((await owner.get(`${withdrawal}/apply/list`, { auditStatus: 0, userId: 10001 })).data[0]).toMatchObject({
    receiptTypeStr: '支付宝',
    accountNo: '138****0000',
    cashAmount: maxAmount,
    auditStatus: 0,
  })
})

test('receiving accounts are shown masked, and if the default one is deleted, another becomes the default', async () => {
  const owner = await logInOrRegister('13700000001')
  const number = '6222021234567890123'
  const alipay = { type: 1, accountNo: 'xiaoman@example.com', accountName: '小满' }
  expect((await owner.post(`${channels}/add`, alipay)).code).toBe('0')
  const region = { provinceCode: '31', provinceName: '上海市', cityCode: '3101', cityName: '市辖区' }
  const bank = { type: 3, accountName: '小满', bankName: '工商银行', branchName: '张江支行', ...region }
  const card = { ...bank, accountNo: number, identityCardNo: '310101199001011234' }
  expect((await owner.post(`${channels}/add`, card)).code).not.toBe('0') // the district is missing
  const whole = { ...card, areaCode: '310115', areaName: '浦东新区' }
  expect((await owner.post(`${channels}/add`, whole)).code).toBe('0')

  const loadReceiptChannels = async () => (await owner.get(`${channels}/get`)).data
  const [first, second] = await loadReceiptChannels()
  // The first account became the default without asking for it. An email address keeps two
  // characters and its domain, a card number its first three and last four digits.
  expect([first.accountNo, first.isDefault, second.accountNo]).toEqual(['xi***@example.com', true, '622****0123'])
  // Searches the whole response, so that the start of the identity number or the middle of the
  // card number can't leak through any other field.
  expect(JSON.stringify([first, second])).not.toMatch(/310101|1234567/)
  await owner.post(`${channels}/delete`, { id: first.id })
  expect(await loadReceiptChannels()).toEqual([{ ...second, isDefault: true }])
})
