/*
 * Checks when a refused request for the member's own record may count as having no such record,
 * and when the refusal must reach the caller. The real API modules run against a mocked `send`, so
 * a test sets the service's next answer, calls a loader and looks for null or a rejection. What
 * the app remembers about a member carries over from one call to the next within a test, so the
 * order of the calls matters. Before each test, the cache is emptied and a new login is set.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { router } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'
import { passwordPayGet } from './account'
import { captainExitingDelete, captainInfoAdd, mineCaptainGet, type CaptainInfo } from './captain'
import {
  addMakerApplyInfo,
  addMakerInfo,
  getMakerApplyInfoByUserId,
  getMakerInfoByUserId,
  type MakerApplyForm,
} from './maker'
import { addOrUpdate, getByUserId, type MerchantEntryForm } from './merchant-entry'
import { get as getGuide, update as chooseGuide } from './store'

/**
 * `vi.mock` is moved above the imports, so its factory can only use a variable that `vi.hoisted`
 * creates just as early.
 */
const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))
const mockResponse = (data: unknown, statusCode = 200) =>
  send.mockResolvedValue({ data, statusCode, header: {}, cookies: [] })
const refusal = { code: '1', message: '您还没有申请' }

/**
 * Isn't reset between tests, so no two tests share a login.
 */
let logins = 0
const logInAsNewMember = () => minCache.set('ut', `login ${++logins}`)
beforeEach(() => {
  minCache.clear()
  logInAsNewMember()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(router, 'replace').mockResolvedValue()
})

const ownRecords: [string, () => Promise<{ data: unknown }>][] = [
  ['a maker’s papers', getMakerApplyInfoByUserId],
  ['a merchant’s papers', getByUserId],
  ['a captain’s part', mineCaptainGet],
  ['a shopping guide', getGuide],
]
// The refusal comes with HTTP status 200, with HTTP status 500, or with a 500 inside the body of a
// successful response.
test.each(ownRecords)('a refused request for %s returns null, whichever way the service refuses', async (_, load) => {
  for (const mockRefusal of [
    () => mockResponse(refusal),
    () => mockResponse(refusal, 500),
    () => mockResponse({ ...refusal, statusCode: 500 }),
  ]) {
    mockRefusal()
    expect((await load()).data).toBeNull()
  }
})

const mockData = (data: unknown) => mockResponse({ code: '0', data })
/**
 * These two services answer with a record even for members without the role. Turning `makerStatus`
 * 0 and `captain` false into null lets the table below treat all loaders alike.
 */
const loadMakerStatus = async () => ({ data: (await getMakerInfoByUserId()).data.makerStatus || null })
const loadCaptainRole = async () => ({ data: (await mineCaptainGet()).data?.captain || null })

// `own` is an answer that proves the record exists, `none` a successful answer that proves it
// doesn't.
test.each<[string, () => Promise<{ data: unknown }>, object, object | null]>([
  ['a maker’s record', loadMakerStatus, { id: 7, makerStatus: 3 }, { id: 7, makerStatus: 0 }],
  ['a maker’s papers', getMakerApplyInfoByUserId, { id: 1, status: 1 }, null],
  ['a merchant’s papers', getByUserId, { id: 1, status: 1 }, {}],
  ['a captain’s part', loadCaptainRole, { captain: true }, { captain: false }],
  ['a shopping guide', getGuide, { storeId: 1 }, { storeId: null }],
])('a refusal doesn’t count as having none if the member had %s before', async (_, load, own, none) => {
  mockData(own)
  expect((await load()).data).toBeTruthy()
  mockResponse(refusal)
  await expect(load()).rejects.toEqual(refusal)

  // Another member's refusal still gives null, so what is remembered belongs to the login, not to
  // the device.
  const member = minCache.get('ut')!
  logInAsNewMember()
  expect((await load()).data).toBeNull()

  // Back at the first login, the record is still remembered. Only the successful answer `none`
  // ends that, after which a refusal gives null again.
  minCache.set('ut', member)
  await expect(load()).rejects.toEqual(refusal)
  mockData(none)
  expect((await load()).data).toBeNull()
  mockResponse(refusal)
  expect((await load()).data).toBeNull()
})

const captain: CaptainInfo = { id: 1, captainUserid: 7, selfStationType: 3, status: 1 }
const application = { id: '', captainName: '小桃', selfStationType: 3, selfStation: null }
const guide = { boundStoreCode: 0, boundStoreId: 1, boundStoreName: '一店', uEmployeeId: 1 }

test.each<[string, () => Promise<unknown>, () => Promise<{ data: unknown }>]>([
  ['to become a maker', () => addMakerInfo({ makerNum: '800001' }), loadMakerStatus],
  ['with a maker’s papers', () => addMakerApplyInfo({} as MakerApplyForm), getMakerApplyInfoByUserId],
  ['to sell here', () => addOrUpdate({} as MerchantEntryForm), getByUserId],
  ['to lead the neighbours', () => captainInfoAdd(application), loadCaptainRole],
  ['for a shopping guide', () => chooseGuide(guide), getGuide],
])('a refusal doesn’t count as having none if the member has just applied %s', async (_, apply, load) => {
  // The answer has no `data`: a successful application is enough, without the record ever having
  // been loaded.
  mockResponse({ code: '0' })
  await apply()
  mockResponse(refusal)
  await expect(load()).rejects.toEqual(refusal)
})

test('after a captain’s exit whose response got lost, a refusal counts as being no captain any more', async () => {
  mockData({ captain: true })
  await mineCaptainGet()
  // Only the exit request gets lost. The lookup that follows is refused, which leaves the outcome
  // open, hence the code `unknown`.
  send.mockRejectedValueOnce(new PhoneError('request:fail'))
  mockResponse(refusal)
  await expect(captainExitingDelete({ id: 1, type: 1 }, captain)).rejects.toMatchObject({ code: 'unknown' })
  expect((await mineCaptainGet()).data).toBeNull()
})

test('after an exit that was refused or never arrived, the member is still a captain', async () => {
  mockData({ captain: true })
  await mineCaptainGet()
  mockResponse(refusal)
  await expect(captainExitingDelete({ id: 1, type: 1 }, captain)).rejects.toEqual(refusal)
  await expect(mineCaptainGet()).rejects.toEqual(refusal)

  // Here the lookup still finds the captain, so the exit didn't arrive. The caller gets the
  // original PhoneError, and the member goes on counting as a captain.
  send.mockRejectedValueOnce(new PhoneError('request:fail'))
  mockData(captain)
  await expect(captainExitingDelete({ id: 1, type: 1 }, captain)).rejects.toBeInstanceOf(PhoneError)
  mockResponse(refusal)
  await expect(mineCaptainGet()).rejects.toEqual(refusal)
})

test.each([
  ['a gateway', () => mockResponse('<h1>502 Bad Gateway</h1>', 502)],
  ['a service that has broken down', () => mockResponse({ status: 500, error: 'Internal Server Error' }, 500)],
  ['a login that has ended', () => mockResponse({ code: '770012' })],
  ['a lost answer', () => send.mockRejectedValue(new PhoneError('request:fail'))],
])('a request that fails because of %s doesn’t count as having none', async (_, mockFailure) => {
  // The login is new and nothing is remembered for it, so the rejections can only come from the
  // kind of failure.
  mockFailure()
  for (const [, load] of ownRecords) await expect(load()).rejects.toBeTruthy()
})

test('a refusal doesn’t count as having no papers if they were sent in, and never as having no pay password', async () => {
  // The maker's record and the papers are separate requests, yet a `makerStatus` of 2 in the first
  // must keep a refusal of the second from giving null.
  mockResponse({ code: '0', data: { id: 7, makerStatus: 2 } })
  await getMakerInfoByUserId()
  mockResponse(refusal)
  await expect(getMakerApplyInfoByUserId()).rejects.toEqual(refusal)
  await expect(passwordPayGet()).rejects.toEqual(refusal)
})

test.each<[string, () => Promise<unknown>]>([
  ['addMakerInfo', () => addMakerInfo({ makerNum: '800001' })],
  ['addMakerApplyInfo', () => addMakerApplyInfo({} as MakerApplyForm)],
  ['apply/add', () => addOrUpdate({} as MerchantEntryForm)],
  ['captain/info/add', () => captainInfoAdd(application)],
])('%s is sent again after a lost request, even if the service refuses to show the record', async (path, apply) => {
  let isLost = true
  const sent = vi.fn(() => {
    if (isLost) throw new PhoneError('request:fail')
    return { code: '0' }
  })
  // Only the application's own path reaches `sent`; lookups are refused. Two calls of `sent`
  // therefore prove that the second attempt was really sent, not just looked up.
  send.mockImplementation(async ({ url }: { url: string }) => ({
    data: url.endsWith(path) ? sent() : refusal,
    header: {},
    cookies: [],
  }))
  await expect(apply()).rejects.toBeInstanceOf(PhoneError)
  isLost = false
  await apply()
  expect(sent).toHaveBeenCalledTimes(2)
})
