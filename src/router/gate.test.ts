/*
 * Runs `guard` on records of the real page table while the server's answers are mocked. The
 * outcome is `undefined` if the requested page may open, a target if another page opens instead,
 * or a promise of either if the guard has to wait. Tests start as a guest with loaded settings.
 * Setting `ut` in the cache turns the guest into a member, and deleting `appInfo` makes the guard
 * request the settings again.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { PageName, Query, Route } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import { guard } from './gate'
import { morePages } from './more-pages'
import { mainPages } from './pages'

vi.mock('@/utils/request/min-request', () => ({ minRequest: { get: vi.fn(), post: vi.fn() } }))

const table = [...mainPages, ...morePages]
const recordOf = (name: PageName) => table.find((record) => record.name === name)!
/**
 * Hands back the guard's result without awaiting it. `toBeUndefined()` on this result therefore
 * also proves that the page opens at once, since a promise would fail there.
 */
const callGuard = (name: PageName, query: Query = {}) =>
  guard({ name, path: recordOf(name).path, query } as Route, recordOf(name))
/**
 * Keeps the last three segments of each URL, so that the expectations don't depend on what
 * precedes them.
 */
const requestedPaths = () => vi.mocked(minRequest.get).mock.calls.map(([url]) => url.split('/').slice(-3).join('/'))

beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
  minCache.clear()
  minCache.set('appInfo', { domainMode: 1 })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // `clearAllMocks` forgets the calls but keeps the implementations, so a rejection set by one
  // test would otherwise last into the next.
  vi.mocked(minRequest.get).mockResolvedValue({ code: '0', data: { id: 5 } })
})

// Names that start with "My" need a login by default. The others here depend on `needsLogin` in
// their own rows.
test.each<PageName>([
  'MyOrderList',
  'MyPostDetail',
  'ProductArrivalNotice',
  'ActivityMyPrize',
  'OrderConfirm',
  'incomeWithdrawal',
])('%s asks a guest for the login', (name) => expect(callGuard(name)).toMatchObject({ name: 'UserLogin' }))

test.each<PageName>(['Mine', 'MyOrderHelp', 'MyCouponReceive', 'ProductDetail'])('%s is open to guests', (name) =>
  expect(callGuard(name)).toBeUndefined(),
)

test('the login page gets the requested page as `redirect`, even if that page has a `redirect` param itself', () => {
  expect(callGuard('MyOrderDetail', { orderCode: '7', redirect: 'Index' })).toEqual({
    name: 'UserLogin',
    params: { orderCode: '7', redirect: 'MyOrderDetail' },
  })
})

// Only `token` is dropped for a game, so `yquserid` survives. For `webViewIndex` the whole query
// goes, hence the `undefined`, which `toEqual` treats like a missing key.
test.each<[PageName, Query, Query | undefined]>([
  ['OrchardGame', { token: 'theirs', yquserid: '8' }, { yquserid: '8' }],
  ['UserLogin', { redirect: 'webViewIndex', url: 'https://lumeno.like' }, undefined],
  ['UserAuthChoose', { name: 'webViewIndex', url: 'https://lumeno.like' }, undefined],
  ['PositionChooseCity', { redirect: 'webViewIndex', url: 'https://lumeno.like' }, undefined],
])('a link to %s with %o opens the page without the params that its sender could misuse', (name, query, params) => {
  expect(callGuard(name, query)).toEqual({ path: recordOf(name).path, params })
})

test('a maker’s invitation opens the login page for guests, but 我的 for members', () => {
  expect(callGuard('UserLogin', { makerNum: '800001' })).toBeUndefined()
  minCache.set('ut', 'token')
  // With an id in the store, the guard doesn't request the member, so its answers come
  // synchronously.
  useLoginStore().member.id = 5
  expect(callGuard('UserLogin', { makerNum: '800001' })).toEqual({ name: 'Mine' })
  expect(callGuard('UserLogin', { makerNum: '800001', redirect: 'MyMakerMember' })).toBeUndefined()
})

test('if the app’s settings fail to load, members’ pages still ask guests for the login', async () => {
  minCache.delete('appInfo')
  vi.mocked(minRequest.get).mockRejectedValue({ errMsg: 'request:fail' })
  expect(await callGuard('MyOrderList')).toMatchObject({ name: 'UserLogin' })
  expect(await callGuard('ProductDetail')).toBeUndefined()
})

test('if the back end doesn’t respond, public pages open at once and members’ pages after a second', async () => {
  vi.useFakeTimers()
  minCache.delete('appInfo')
  minCache.set('ut', 'token')
  // Created after the fake timers are installed, so its 60 seconds pass only when the test
  // advances them.
  const late = new Promise((resolve) => setTimeout(resolve, 60_000, { code: '0', data: {} }))
  vi.mocked(minRequest.get).mockReturnValue(late as never)
  expect(callGuard('ProductDetail')).toBeUndefined()
  const guarded = callGuard('MyOrderList')
  await vi.advanceTimersByTimeAsync(1000)
  expect(await guarded).toBeUndefined()
  // Two pages were opened, but each request was sent once: the second page joined those still
  // running.
  expect(requestedPaths()).toEqual(['common/appinfo/get', 'member/info/get'])
  // Lets the late answers arrive. The shared requests live in the module, so a pending one would
  // be handed to the next test instead of a new request.
  await vi.runAllTimersAsync()
  vi.useRealTimers()
})

test('the member’s record is loaded only once, and later pages open without waiting', async () => {
  minCache.set('ut', 'token')
  expect(await callGuard('MyOrderList')).toBeUndefined()
  expect(callGuard('MyOrderList')).toBeUndefined()
  expect(requestedPaths()).toEqual(['member/info/get'])
})

test('if the login turns out to have expired, only members’ pages lead to the login page', async () => {
  vi.mocked(minRequest.get).mockImplementation(async () => {
    useLoginStore().logout()
    throw { statusCode: 401 }
  })
  for (const [name, page] of [
    ['MyOrderList', { name: 'UserLogin', params: { redirect: 'MyOrderList' } }],
    ['ProductDetail', undefined],
  ] as const) {
    // The failed request of the previous round logged the member out.
    minCache.set('ut', 'token')
    expect(await callGuard(name)).toEqual(page)
  }
})

// The row without a response stands for a failed request: the error is logged and the application
// opens.
test.each([
  [{ code: '0', data: { isCommission: true } }, { name: 'MyDistributionCenter' }],
  [{ code: '0', data: { isCommission: false } }, undefined],
  [undefined, undefined],
])(
  'the application to become a distributor opens the distribution centre only for distributors: %o',
  async (response, page) => {
    minCache.set('ut', 'token')
    if (response) vi.mocked(minRequest.post).mockResolvedValue(response)
    else vi.mocked(minRequest.post).mockRejectedValue({ code: '1' })
    expect(await callGuard('MyDistributionApply')).toEqual(page)
  },
)

test('in the shop of a single store, a link selects the nearest store first, but waits no longer than a second', async () => {
  minCache.set('appInfo', { domainMode: 2 })
  expect(callGuard('HermesCollage')).toBeUndefined() // the page first asks for the shopper's place
  minCache.set('position', { longitude: 121, latitude: 31 })
  vi.mocked(minRequest.post).mockResolvedValueOnce({
    code: '0',
    data: { dataList: [{ storeId: 7, storeName: '一店' }] },
  })
  await callGuard('HermesCollage')
  expect(minCache.get('store')).toMatchObject({ storeId: 7 })
  expect(callGuard('HermesCollage')).toBeUndefined()

  // The position is still cached, so without a store the guard has to choose one again.
  minCache.delete('store')
  vi.useFakeTimers()
  // Never settles, so only the pause of 1000 ms can end the wait.
  vi.mocked(minRequest.post).mockReturnValueOnce(new Promise(() => {}))
  const opened = callGuard('HermesCollage')
  await vi.advanceTimersByTimeAsync(1000)
  expect(await opened).toBeUndefined()
  vi.useRealTimers()
})
