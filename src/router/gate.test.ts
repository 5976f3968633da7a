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
const ask = (name: PageName, query: Query = {}) =>
  guard({ name, path: recordOf(name).path, query } as Route, recordOf(name))
const asked = () => vi.mocked(minRequest.get).mock.calls.map(([url]) => url.split('/').slice(-3).join('/'))

beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
  minCache.clear()
  minCache.set('appInfo', { domainMode: 1 })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(minRequest.get).mockResolvedValue({ code: '0', data: { id: 5 } })
})

test.each<PageName>([
  'MyOrderList',
  'MyPostDetail',
  'ProductArrivalNotice',
  'ActivityMyPrize',
  'OrderConfirm',
  'incomeWithdrawal',
])('%s asks a guest for the login', (name) => expect(ask(name)).toMatchObject({ name: 'UserLogin' }))

test.each<PageName>(['Mine', 'MyOrderHelp', 'MyCouponReceive', 'ProductDetail'])('%s is open to guests', (name) =>
  expect(ask(name)).toBeUndefined(),
)

test('the login page knows the way back, whatever the wanted page was opened with', () => {
  expect(ask('MyOrderDetail', { orderCode: '7', redirect: 'Index' })).toEqual({
    name: 'UserLogin',
    params: { orderCode: '7', redirect: 'MyOrderDetail' },
  })
})

test.each<[PageName, Query, Query | undefined]>([
  ['OrchardGame', { token: 'theirs', yquserid: '8' }, { yquserid: '8' }],
  ['UserLogin', { redirect: 'webViewIndex', url: 'https://lumeno.like' }, undefined],
  ['UserAuthChoose', { name: 'webViewIndex', url: 'https://lumeno.like' }, undefined],
  ['PositionChooseCity', { redirect: 'webViewIndex', url: 'https://lumeno.like' }, undefined],
])('a link to %s with %o leads neither into its sender’s game nor to their page', (name, query, params) => {
  expect(ask(name, query)).toEqual({ path: recordOf(name).path, params })
})

test('a maker’s invitation leads guests to the login, and members to their own page', () => {
  expect(ask('UserLogin', { makerNum: '800001' })).toBeUndefined()
  minCache.set('ut', 'token')
  useLoginStore().userInfo.id = 5
  expect(ask('UserLogin', { makerNum: '800001' })).toEqual({ name: 'Mine' })
  expect(ask('UserLogin', { makerNum: '800001', redirect: 'MyMakerMember' })).toBeUndefined()
})

test('settings that can’t be fetched open no closed page', async () => {
  minCache.delete('appInfo')
  vi.mocked(minRequest.get).mockRejectedValue({ errMsg: 'request:fail' })
  expect(await ask('MyOrderList')).toMatchObject({ name: 'UserLogin' })
  expect(await ask('ProductDetail')).toBeUndefined()
})

test('a back end that doesn’t answer holds up no page for guests, and a member’s page for a second', async () => {
  vi.useFakeTimers()
  minCache.delete('appInfo')
  minCache.set('ut', 'token')
  const late = new Promise((resolve) => setTimeout(resolve, 60_000, { code: '0', data: {} }))
  vi.mocked(minRequest.get).mockReturnValue(late as never)
  expect(ask('ProductDetail')).toBeUndefined()
  const answer = ask('MyOrderList')
  await vi.advanceTimersByTimeAsync(1000)
  expect(await answer).toBeUndefined()
  expect(asked()).toEqual(['common/appinfo/get', 'member/info/get'])
  await vi.runAllTimersAsync()
  vi.useRealTimers()
})

test('a member is fetched once, and then no page has to wait', async () => {
  minCache.set('ut', 'token')
  expect(await ask('MyOrderList')).toBeUndefined()
  expect(ask('MyOrderList')).toBeUndefined()
  expect(asked()).toEqual(['member/info/get'])
})

test('a login that turns out to have ended asks for a new one where it is needed', async () => {
  vi.mocked(minRequest.get).mockImplementation(async () => {
    useLoginStore().logout()
    throw { statusCode: 401 }
  })
  for (const [name, page] of [
    ['MyOrderList', { name: 'UserLogin', params: { redirect: 'MyOrderList' } }],
    ['ProductDetail', undefined],
  ] as const) {
    minCache.set('ut', 'token')
    expect(await ask(name)).toEqual(page)
  }
})

test.each([
  [{ code: '0', data: { isCommission: true } }, { name: 'MyDistributionCenter' }],
  [{ code: '0', data: { isCommission: false } }, undefined],
  [undefined, undefined],
])('distributors need not apply again: %o', async (reply, page) => {
  minCache.set('ut', 'token')
  if (reply) vi.mocked(minRequest.post).mockResolvedValue(reply)
  else vi.mocked(minRequest.post).mockRejectedValue({ code: '1' })
  expect(await ask('MyDistributionApply')).toEqual(page)
})

test('in the shop of one store a link leads to its page with the nearest store chosen, and without one after a second', async () => {
  minCache.set('appInfo', { domainMode: 2 })
  expect(ask('HermesCollage')).toBeUndefined() // the page first asks for the shopper's place
  minCache.set('position', { longitude: 121, latitude: 31 })
  vi.mocked(minRequest.post).mockResolvedValueOnce({
    code: '0',
    data: { dataList: [{ storeId: 7, storeName: '一店' }] },
  })
  await ask('HermesCollage')
  expect(minCache.get('store')).toMatchObject({ storeId: 7 })
  expect(ask('HermesCollage')).toBeUndefined()

  minCache.delete('store')
  vi.useFakeTimers()
  vi.mocked(minRequest.post).mockReturnValueOnce(new Promise(() => {}))
  const opened = ask('HermesCollage')
  await vi.advanceTimersByTimeAsync(1000)
  expect(await opened).toBeUndefined()
  vi.useRealTimers()
})
