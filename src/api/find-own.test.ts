/*
 * Tests what a refusal means when members ask for something of their own. It stands for "none yet"
 * unless an earlier answer held the record, which `minCache` remembers between calls, or unless
 * the failure has another cause. The last two tests follow this through giving up a captain's part
 * and through applications whose first request is lost.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { router } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'
import { passwordPayGet } from './account'
import { captainExitingDelete, captainInfoAdd, captainInfoGet, mineCaptainGet, type CaptainInfo } from './captain'
import { addMakerApplyInfo, addMakerInfo, getMakerApplyInfoByUserId, type MakerApplyForm } from './maker'
import { addOrUpdate, getByUserId, type MerchantEntryForm } from './merchant-entry'
import { get as getGuide } from './store'

const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))
const answer = (data: unknown, statusCode = 200) =>
  send.mockResolvedValue({ data, statusCode, header: {}, cookies: [] })
const refusal = { code: '1', message: '您还没有申请' }

const captain: CaptainInfo = { id: 1, captainUserid: 7, selfStationType: 3, status: 1 }
const ownCaptain = () => captainInfoGet({ id: 7 })

beforeEach(() => {
  // Forgets which records were found. Otherwise a record from one test would turn the refusals of
  // the next into errors.
  minCache.clear()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(router, 'replace').mockResolvedValue()
})

test.each<[string, () => Promise<{ data: unknown }>, object, object | null]>([
  ['a maker’s papers', getMakerApplyInfoByUserId, { id: 1, status: 1 }, null],
  ['a merchant’s papers', getByUserId, { id: 1, status: 1 }, null],
  ['a shopping guide', getGuide, { storeId: 1 }, null],
  ['a pay password', passwordPayGet, { hasSet: true }, { hasSet: false }],
  ['a captain’s record', ownCaptain, captain, null],
  ['a captain’s part', mineCaptainGet, { captain: true }, { captain: false }],
])('who is refused %s has none yet, but whoever had it before has it still', async (_, ask, record, none) => {
  answer(refusal)
  expect((await ask()).data).toEqual(none)
  answer({ code: '0', data: record })
  expect((await ask()).data).toEqual(record)
  // The same refusal as at first, but the record found in between is remembered, so it is now
  // passed on as an error.
  answer(refusal)
  await expect(ask()).rejects.toEqual(refusal)
})

// The first two bodies hold the very refusal that otherwise means "none". Only the 500s tell them
// apart, once as the HTTP status and once inside the body with HTTP status 200.
test.each([
  ['a gateway', () => answer(refusal, 502)],
  ['a service that has broken down', () => answer({ ...refusal, statusCode: 500 })],
  ['a login that has ended', () => answer({ code: '770012' })],
  ['a lost answer', () => send.mockRejectedValue(new PhoneError('request:fail'))],
])('%s doesn’t tell that there is none', async (_, play) => {
  play()
  // Nothing was found before, so it isn't a remembered record that makes these fail. The errors
  // differ in shape, hence the loose check.
  await expect(getMakerApplyInfoByUserId()).rejects.toBeTruthy()
})

test('who gives up a captain’s part can be refused the record afterwards, but while that is unsure a refusal proves nothing', async () => {
  answer({ code: '0', data: captain })
  await ownCaptain()
  // Only the next request, the exit itself, gets lost. The default set below it refuses all later
  // ones.
  send.mockRejectedValueOnce(new PhoneError('request:fail'))
  answer(refusal)
  await expect(captainExitingDelete({ id: 1, type: 1 }, captain)).rejects.toMatchObject({ code: 'unknown' })
  // While the record was remembered, this refusal would have been an error. That it now gives
  // `null` shows that the record was forgotten although the exit ended as `unknown`.
  expect((await ownCaptain()).data).toBeNull()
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
    // Only the application's own path can succeed or get lost. Every other request, such as a look
    // for an existing record, is refused.
    send.mockImplementation(async ({ url }: { url: string }) => ({
      data: url.endsWith(path) ? sent() : refusal,
      header: {},
      cookies: [],
    }))
    await expect(apply()).rejects.toBeInstanceOf(PhoneError)
    isLost = false
    await apply()
    // One lost and one answered request: the first tap doesn't repeat the application by itself,
    // and the refusal isn't taken as a sign that it arrived, so the second tap sends it.
    expect(sent).toHaveBeenCalledTimes(2)
  },
)
