/*
 * Tests recharging the wallet by bank transfer, from the request to the balance. `makeRemittance`
 * builds details that the service accepts, so each refusal test can spoil a single field. Approval
 * goes through the sandbox's operator route, and the tests then read the balance and the list of
 * applications again to see its effect.
 */
import { expect, test } from 'vitest'
import { logInMember, newShopper, type Shopper } from '../testing'
import { day, now, timeText } from '../world'

const wallet = '/membra-web/frontapi/myindividual'
const loadBalance = async ({ get }: Shopper) => (await get(`${wallet}/account/get`)).data.balanceAmount as number
const loadApplications = async ({ get }: Shopper) =>
  (await get(`${wallet}/apply/list`)).data as { id: number; processTypeStr: string; changeAmount: number }[]

/**
 * Uploads a voucher and takes the first receiving account from the service. The account arrives as
 * one text joined by `*`, so the three names must stand in the order in which the service joins
 * the fields.
 */
async function makeRemittance({ call, get }: Shopper) {
  const body = new FormData()
  body.append('file', new File(['a voucher'], 'voucher.png', { type: 'image/png' }))
  const payUrl = (await call('/social-web/frontapi/common/file/add', { method: 'POST', body })).data.url
  const [receivingBank, receivingName, receivingNumber] = (await get(`${wallet}/receivecard/list`)).data[0].key.split(
    '*',
  )
  const remitter = { remitterBank: '招商银行', remitterSubBank: '世纪大道支行', remitterName: '林小满' }
  // The cut to 16 characters drops the seconds, since the service accepts a time down to the
  // minute only.
  const payTime = timeText(now() - day).slice(0, 16)
  return { ...remitter, remitterNumber: '6225', receivingBank, receivingName, receivingNumber, payTime, payUrl }
}

/**
 * The request comes from a new guest, not from the member. `call` parses the response as JSON, so
 * the catch keeps another kind of response from failing the test.
 */
const pressOperatorButton = (id: number, decision: string) =>
  newShopper()
    .call(`/sandbox/applications/${id}/${encodeURIComponent(decision)}`, { method: 'POST' })
    .catch(() => {})

test('a recharge is added to the wallet only once, when the staff has approved it', async () => {
  const shopper = await logInMember()
  const before = await loadBalance(shopper)
  const count = (await loadApplications(shopper)).length
  const application = { changeAmount: '80.5', processDetail: await makeRemittance(shopper) }
  // The second request names the same voucher, so it must fail with code 1 and add no second
  // application.
  for (const code of ['0', '1']) expect((await shopper.post(`${wallet}/apply/add`, application)).code).toBe(code)
  expect(await loadApplications(shopper)).toHaveLength(count + 1)
  expect(await loadBalance(shopper)).toBe(before)

  const [{ id }] = await loadApplications(shopper)
  await pressOperatorButton(id, '通过')
  // A second decision must change nothing: the application stays approved and the 80.5 stays in
  // the wallet.
  await pressOperatorButton(id, '不通过')
  expect((await loadApplications(shopper))[0]).toMatchObject({ processTypeStr: '审核通过', changeAmount: 80.5 })
  expect(await loadBalance(shopper)).toBe(before + 80.5)
  expect((await shopper.get('/membra-web/frontapi/mywallet/detail/get')).data.wallet).toBe(before + 80.5)
  const last = (await shopper.get(`${wallet}/remitter/get`, { entityId: 1 })).data
  expect(last).toEqual({
    remitterBank: '招商银行',
    remitterSubBank: '世纪大道支行',
    remitterName: '林小满',
    remitterNumber: '6225',
  })
})

// `changeAmount` belongs to the application itself, while the other fields overwrite those of a
// valid remittance. Rows without an amount use 10, so that only the spoiled field can cause the
// refusal.
test.each([
  [{ changeAmount: '0' }],
  [{ changeAmount: '-5' }],
  [{ changeAmount: '1.005' }],
  [{ payTime: timeText(now() + day).slice(0, 16) }],
  [{ payUrl: 'https://elsewhere.test/voucher.png' }],
  [{ receivingNumber: '1' }],
])('a recharge with %o is refused', async ({ changeAmount = '10', ...wrong }: Record<string, string>) => {
  const shopper = await logInMember()
  const count = (await loadApplications(shopper)).length
  const processDetail = { ...(await makeRemittance(shopper)), ...wrong }
  expect((await shopper.post(`${wallet}/apply/add`, { changeAmount, processDetail })).code).not.toBe('0')
  expect(await loadApplications(shopper)).toHaveLength(count)
})
