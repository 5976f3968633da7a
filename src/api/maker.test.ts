/*
 * Checks how the maker requests interpret server replies and what they keep from them, with `send`
 * replaced by one shared mock. Each test sets the reply first, then calls the API functions, whose
 * own code runs above that mock.
 */
import { expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { feedback } from '@/kit/feedback'
import { minCache } from '@/utils/min-cache'
import { addMakerApplyInfo, checkMakerNum, getMakerInfoByUserId } from './maker'
import { addOrUpdate, registeredDepositVoucherUpload } from './merchant-entry'

/**
 * `vi.mock` is moved above the imports, so the mock that its factory returns has to be hoisted as
 * well.
 */
const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))
const mockResponse = (response: object) => send.mockResolvedValue({ data: response, header: {}, cookies: [] })
const loadMakerStatus = async () => (await getMakerInfoByUserId()).data.makerStatus

test('a refused or empty maker record counts as no maker, unless the member was one before', async () => {
  const refusal = { code: '1', message: '系统维护中' }
  for (const response of [refusal, { code: '0', data: null }, { code: '0', data: {} }]) {
    mockResponse(response)
    expect(await loadMakerStatus()).toBe(0)
  }
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // A lost connection says nothing about the member, so it must reject instead of giving status 0.
  send.mockRejectedValue(new PhoneError('request:fail'))
  await expect(loadMakerStatus()).rejects.toBeInstanceOf(PhoneError)

  mockResponse({ code: '0', data: { id: 7, makerStatus: 3 } })
  expect(await loadMakerStatus()).toBe(3)
  // The same refusal gave 0 above. It rejects now because maker 7 has been loaded in between, so
  // this order matters.
  mockResponse(refusal)
  await expect(loadMakerStatus()).rejects.toEqual(refusal)
  expect(feedback.toast).toBeUndefined()
})

test('a maker record that arrives after a change of member isn’t saved for the new one', async () => {
  minCache.clear()
  minCache.set('ut', 'a')
  mockResponse({ code: '0', data: { id: 7, makerStatus: 3, makerNum: '800007' } })
  const late = getMakerInfoByUserId()
  // The call has already read `ut` as "a" before its first await, so the reply meets "b" and both
  // cache writes are skipped.
  minCache.set('ut', 'b')
  await late
  expect([minCache.get('makerStatus'), minCache.get('ownMakerNum')]).toEqual([undefined, undefined])
})

// `Number` turns each of these values into 0, which `checkMakerNum` maps to null.
test.each([0, '0', '', null])('a maker has no inviter if the server sends %j', async (none) => {
  mockResponse({ code: '0', data: none })
  expect((await checkMakerNum({ makerMobile: '13800000000' })).data).toBeNull()
  mockResponse({ code: '0', data: { id: 7, makerStatus: 0, parentMakerNum: none } })
  expect((await getMakerInfoByUserId()).data.parentMakerNum).toBeUndefined()
})

// The last column is the status that the lookup finds. For a maker's papers, 2 is `approved`,
// which counts as received just like `underReview`.
test.each([
  ['a maker’s papers', () => addMakerApplyInfo({} as never), 2],
  ['a company’s papers', () => addOrUpdate({} as never), 4],
  ['a deposit voucher', () => registeredDepositVoucherUpload({ id: 7, registeredDepositVoucher: '/a.png' }), 6],
])('sending %s succeeds after a lost response, even if it was approved at once', async (_, act, status) => {
  send.mockImplementation(async ({ method }: { method: string }) => {
    // Only the POST fails, so success has to come from the lookup afterwards.
    if (method === 'POST') throw new PhoneError('request:fail')
    return { data: { code: '0', data: { id: 7, status } }, header: {}, cookies: [] }
  })
  expect(await act()).toBeTruthy()
})
