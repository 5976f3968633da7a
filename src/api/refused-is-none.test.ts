/*
 * Checks how reads tell "there is none" from "the request failed" when a service refuses. Only
 * `send`, at the bottom, is replaced, so the api functions run with their own request handling.
 * The same four reads meet refusals, which must give null, and other failures, which must reject.
 * The last two tests cover a refusal after papers were already seen, and forms whose first request
 * got lost.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { router } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'
import { passwordPayGet } from './account'
import { captainInfoAdd, mineCaptainGet } from './captain'
import {
  addMakerApplyInfo,
  addMakerInfo,
  getMakerApplyInfoByUserId,
  getMakerInfoByUserId,
  type MakerApplyForm,
} from './maker'
import { addOrUpdate, getByUserId, type MerchantEntryForm } from './merchant-entry'
import { get as getGuide } from './store'

const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))
const answer = (data: unknown, statusCode = 200) =>
  send.mockResolvedValue({ data, statusCode, header: {}, cookies: [] })
const refusal = { code: '1', message: '您还没有申请' }

// Without an empty `minCache`, a test could meet what an earlier one has stored. `send` isn't
// reset here, so each test sets its answer before it asks.
beforeEach(() => {
  minCache.clear()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(router, 'replace').mockResolvedValue()
})

const own: [string, () => Promise<{ data: unknown }>][] = [
  ['a maker’s papers', getMakerApplyInfoByUserId],
  ['a merchant’s papers', getByUserId],
  ['a captain’s part', mineCaptainGet],
  ['a shopping guide', getGuide],
]
test.each(own)('who is refused %s has none, in whichever way a service refuses', async (_, ask) => {
  for (const play of [
    () => answer(refusal),
    () => answer(refusal, 500),
    () => answer({ ...refusal, statusCode: 500 }),
  ]) {
    play()
    expect((await ask()).data).toBeNull()
  }
})

test.each([
  ['a gateway', () => answer('<h1>502 Bad Gateway</h1>', 502)],
  ['a service that has broken down', () => answer({ status: 500, error: 'Internal Server Error' }, 500)],
  ['a login that has ended', () => answer({ code: '770012' })],
  ['a lost answer', () => send.mockRejectedValue(new PhoneError('request:fail'))],
])('%s doesn’t tell that there is none', async (_, play) => {
  play()
  for (const [, ask] of own) await expect(ask()).rejects.toBeTruthy()
})

test('whose papers were sent in keeps them when a service refuses, and a pay password is no missing one for that', async () => {
  // These papers must be loaded first: the refusal that gives null in the first test has to reject
  // once they are known.
  answer({ code: '0', data: { id: 7, makerStatus: 2 } })
  await getMakerInfoByUserId()
  answer(refusal)
  await expect(getMakerApplyInfoByUserId()).rejects.toEqual(refusal)
  await expect(passwordPayGet()).rejects.toEqual(refusal)
})

test.each<[string, () => Promise<unknown>]>([
  ['addMakerInfo', () => addMakerInfo({ makerNum: '800001' })],
  ['addMakerApplyInfo', () => addMakerApplyInfo({} as MakerApplyForm)],
  ['apply/add', () => addOrUpdate({} as MerchantEntryForm)],
  ['captain/info/add', () => captainInfoAdd({ id: '', captainName: '小桃', selfStationType: 3, selfStation: null })],
])(
  '%s that got lost is sent by the next tap, where a service refuses to show what there isn’t',
  async (path, apply) => {
    let isLost = true
    const sent = vi.fn(() => {
      if (isLost) throw new PhoneError('request:fail')
      return { code: '0' }
    })
    // Only urls that end in `path` reach `sent`. Every other request is refused, so `sent` counts
    // nothing but the submission itself.
    send.mockImplementation(async ({ url }: { url: string }) => ({
      data: url.endsWith(path) ? sent() : refusal,
      header: {},
      cookies: [],
    }))
    await expect(apply()).rejects.toBeInstanceOf(PhoneError)
    isLost = false
    await apply()
    // One call is the lost one, the other comes from the second tap. A count of 1 would mean that
    // the second tap sent nothing.
    expect(sent).toHaveBeenCalledTimes(2)
  },
)
