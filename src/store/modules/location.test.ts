/*
 * Tests how the location store turns coordinates, a city name or a saved address into a place with
 * region codes, and what remains when a step fails. The phone, the map service and the region
 * requests are mocked, while the cache and the modal store are real. Most cases compare two cache
 * entries: `position`, where the phone was found, and `location`, the place for which the shopper
 * shops. They can differ, since a choice made by the shopper wins over a position that is found
 * later.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { hideLoading, showLoading, showToast } from '@/kit/feedback'
import { send } from '@/kit/http'
import { locate } from '@/kit/locate'
import { router } from '@/kit/pages'
import { hasPermission, openSetting } from '@/kit/permissions'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import { getMapInfo } from '../shop'
import { useLocationStore } from './location'
import { useModalStore } from './modal'

vi.mock('@/kit/feedback', () => ({ hideLoading: vi.fn(), showLoading: vi.fn(), showToast: vi.fn() }))
vi.mock('@/kit/http', () => ({ send: vi.fn() }))
// Tests that reject with `errCode: 22` use this value to stand for a location service that is
// switched off.
vi.mock('@/kit/locate', () => ({ locate: vi.fn(), locationServiceOff: 22 }))
vi.mock('@/kit/pages', () => ({
  router: { push: vi.fn(), pages: [], currentRoute: { name: 'Index', query: { id: '1' } } },
}))
vi.mock('@/kit/permissions', () => ({ hasPermission: vi.fn(), openSetting: vi.fn() }))
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get: vi.fn() } }))

const phone = { latitude: 30.25, longitude: 120.16 }
const before = { latitude: 31.23, longitude: 121.5, cityName: '上海市', regionCode: 310115 }
const found = {
  ...phone,
  address: '杭州市西湖区龙井路1号',
  detailAddress: '西湖',
  provinceCode: 330000,
  cityCode: 330100,
  regionCode: 330106,
}
/**
 * Each key is the code of a parent region. Following 浙江省, 杭州市 and 西湖区 from 100000 gives 330000,
 * 330100 and 330106, the codes in `found`.
 */
const regions: Record<string, object[]> = {
  100000: [
    { code: 330000, name: '浙江省' },
    { code: 440000, name: '广东省' },
  ],
  330000: [{ code: 330100, name: '杭州市' }],
  330100: [{ code: 330106, name: '西湖区' }],
  440000: [{ code: 441900, name: '东莞市' }],
  441900: [
    { code: 441901, name: '莞城街道' },
    { code: 441902, name: '虎门镇' },
  ],
}
const mockMapResponse = (response: object) => vi.mocked(send).mockResolvedValue({ data: response } as never)
const lastMapQuery = () => new URL(vi.mocked(send).mock.lastCall![0].url).searchParams

beforeEach(() => {
  // This clears the recorded calls but keeps the mocks' implementations, so each test that locates
  // the phone sets the result of `locate` itself.
  vi.clearAllMocks()
  setActivePinia(createPinia())
  minCache.clear()
  // Both entries start with the same place, so a test can tell which of them a call has changed.
  minCache.set('position', before)
  minCache.set('location', before)
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(minRequest.get).mockImplementation((async (_: string, { parentCode }: { parentCode: number }) => ({
    data: regions[parentCode],
  })) as never)
  // The map gives this answer whatever the query is, until a test replaces it. The title in `pois`
  // is what `found` expects as `detailAddress`.
  mockMapResponse({
    status: 0,
    result: {
      location: { lat: 30.25, lng: 120.16 },
      address: found.address,
      address_component: { province: '浙江省', city: '杭州市', district: '西湖区' },
      pois: [{ title: '西湖' }],
    },
  })
})
afterEach(() => {
  // Fake timers would otherwise stay on for the tests that follow.
  vi.useRealTimers()
})

test('the phone’s position becomes the place for which the shopper shops', async () => {
  vi.mocked(locate).mockResolvedValue(phone as never)
  expect(await useLocationStore().getLocation()).toMatchObject(found)
  expect(lastMapQuery().get('location')).toBe('30.25,120.16')
  expect(minCache.get('position')).toMatchObject(found)
  expect(minCache.get('location')).toMatchObject(found)
  expect(useLocationStore().isSetPosition).toBe(true)
})

test('two simultaneous calls of getLocation both return the position, even in a city without districts', async () => {
  vi.mocked(locate).mockResolvedValue(phone as never)
  const names = { province: '广东省', city: '东莞市', district: '' }
  // With an empty district, the city's code 441900 also serves as `regionCode`, and neither of its
  // two children is picked. The place takes its latitude from the map's answer, 23.02, not from
  // the phone's 30.25.
  mockMapResponse({ status: 0, result: { location: { lat: 23.02, lng: 113.75 }, address_component: names } })
  const { getLocation } = useLocationStore()
  const place = { latitude: 23.02, cityCode: 441900 }
  expect(await Promise.all([getLocation(), getLocation()])).toMatchObject([place, place])
  expect(getMapInfo()).toMatchObject({ ...place, regionCode: 441900 })
})

test('an address that the shopper chooses while the phone is being found stays', async () => {
  vi.mocked(locate).mockResolvedValue(phone as never)
  const finding = useLocationStore().getLocation()
  const address = { ...before, id: 3 }
  // This must happen after the call has started and before its result is awaited. The call then
  // returns `undefined` and updates only `position`.
  minCache.set('location', address)
  expect(await finding).toBeUndefined()
  expect(minCache.get('location')).toEqual(address)
  expect(minCache.get('position')).toMatchObject(found)
})

test('keeps the earlier place if the map finds no address for the position', async () => {
  vi.mocked(locate).mockResolvedValue(phone as never)
  // The status reports success but `result` is missing. The call still resolves, with the earlier
  // place, whereas a region that the shop doesn't know makes it reject, as the next test shows.
  mockMapResponse({ status: 0 })
  expect(await useLocationStore().getLocation()).toEqual(before)
  expect(minCache.get('location')).toEqual(before)
})

test('keeps the earlier place if the shop doesn’t have the region of the position', async () => {
  vi.mocked(locate).mockResolvedValue(phone as never)
  const place = { location: { lat: 48.85, lng: 2.35 }, address: 'Paris' }
  mockMapResponse({
    status: 0,
    result: { ...place, address_component: { province: 'Paris', city: 'Paris', district: '' } },
  })
  await expect(useLocationStore().getLocation()).rejects.toThrow('地区')
  expect([minCache.get('position'), minCache.get('location')]).toEqual([before, before])
})

test('if locating fails, a page that needs a place gets the last one', async () => {
  vi.mocked(locate).mockRejectedValue({ errCode: 1 })
  expect(await useLocationStore().getLocation({ isO2O: true })).toEqual(before)
  expect(minCache.get('isLocation')).toBe('99')
})

test('if locating fails and there is no earlier place, the shopper chooses a city', async () => {
  vi.useFakeTimers()
  // Only `position` is deleted. `location` is still in the cache, but it doesn't count as an
  // earlier place here.
  minCache.delete('position')
  vi.mocked(locate).mockRejectedValue({ errCode: 22 })
  expect(await useLocationStore().getLocation({ isO2O: true })).toBe(false)
  useModalStore().params.confirm()
  await vi.advanceTimersByTimeAsync(1000)
  // The name of the current route becomes `selectedBack`, and its query, here `id`, is passed
  // along.
  expect(router.push).toHaveBeenCalledWith({
    name: 'PositionChooseCity',
    params: { redirect: 'Position', location: 'position', selectedBack: 'Index', id: '1' },
  })
})

test('if the location service is off, the address of the last position is looked up again after a notice', async () => {
  vi.mocked(locate).mockRejectedValue({ errCode: 22 })
  expect(await useLocationStore().getLocation()).toBe(false)
  expect(useModalStore().show).toBe(true)

  await useModalStore().params.confirm()
  // The query has the coordinates of `before`, but the mocked map answers with 西湖区 as usual. Hence
  // `position` gets the region code 330106, while `location` keeps 310115.
  expect(lastMapQuery().get('location')).toBe('31.23,121.5')
  expect(minCache.get('position')).toMatchObject({ regionCode: 330106 })
  expect(minCache.get('location')).toEqual(before)
})

test('after the shopper has allowed it in the settings, the phone is located again, with a single question', async () => {
  vi.mocked(hasPermission).mockResolvedValue(false)
  vi.mocked(openSetting).mockResolvedValue({ authSetting: { 'scope.userLocation': true } } as never)
  // The first two attempts fail, and from the third on the phone is found. Both simultaneous calls
  // must end with the position although the settings are opened just once.
  vi.mocked(locate)
    .mockRejectedValueOnce({ errCode: 1 })
    .mockRejectedValueOnce({ errCode: 1 })
    .mockResolvedValue(phone as never)
  const positions = Promise.all([useLocationStore().getLocation(), useLocationStore().getLocation()])
  // The question appears only after some asynchronous steps, so the test has to wait before it can
  // confirm.
  await vi.waitFor(() => expect(useModalStore().show).toBe(true))
  useModalStore().params.confirm()
  expect(await positions).toMatchObject([found, found])
  expect(openSetting).toHaveBeenCalledOnce()
})

test('if locating fails despite the permission, the shopper sees a toast, and the app doesn’t try again', async () => {
  vi.mocked(hasPermission).mockResolvedValue(true)
  vi.mocked(locate).mockRejectedValue({ errCode: 3 })
  expect(await useLocationStore().getLocation()).toBe(false)
  expect(locate).toHaveBeenCalledOnce()
  // The order matters: a loading indicator shown after the last `hideLoading` would stay on the
  // screen.
  expect(hideLoading).toHaveBeenCalledAfter(vi.mocked(showLoading))
  expect(showToast).toHaveBeenCalledWith({ title: expect.stringContaining('请稍后再试'), icon: 'none' })
})

test.each(['cancel', 'the back key'])(
  'getLocation returns false after the shopper has refused the permission by %s',
  async (choice) => {
    vi.useFakeTimers()
    vi.mocked(hasPermission).mockResolvedValue(false)
    vi.mocked(locate).mockRejectedValue({ errCode: 1 })
    const position = useLocationStore().getLocation()
    // Advancing by 0 ms lets the pending promises run, so that the modal is open before the
    // shopper answers.
    await vi.advanceTimersByTimeAsync(0)
    if (choice === 'cancel') useModalStore().params.cancel()
    // The back key closes the modal without calling `cancel`, so closing alone must be enough to
    // settle `getLocation`.
    useModalStore().setModalShow(false)
    // The clock moves before `position` is awaited, since fake timers don't advance by themselves
    // and the await could hang.
    await vi.advanceTimersByTimeAsync(3000)
    expect(await position).toBe(false)
    expect(minCache.get('location')).toEqual(before)
  },
)

test('setCity shows the map’s message for an unknown city and returns false', async () => {
  mockMapResponse({ status: 347, message: '查询无结果' })
  // `false` means that the map has answered but doesn't know the city. If the service itself
  // fails, the result is `undefined`, and the toast asks to try again later instead of showing the
  // map's message.
  expect(await useLocationStore().setCity('无此市')).toBe(false)
  expect(showToast).toHaveBeenCalledWith({ title: '查询无结果', icon: 'none' })
})

test.each([
  ['does not answer', () => vi.mocked(send).mockRejectedValue({ errMsg: 'request:fail' })],
  ['refuses', () => mockMapResponse({ status: 120, message: '此key每秒请求量已达到上限' })],
])('setCity shows a toast if the map service %s', async (_, fail) => {
  fail()
  expect(await useLocationStore().setCity('杭州市')).toBeUndefined()
  expect(showToast).toHaveBeenCalledWith({ title: expect.stringContaining('请稍后再试'), icon: 'none' })
})

test('a saved address gets its coordinates from the map, unless the shopper has chosen another place meanwhile', async () => {
  const address = { id: 3, provinceName: '浙江省', cityName: '杭州市', regionName: '西湖区', regionCode: 330106 }
  await useLocationStore().shopAt(address)
  // `address` is joined from the three region names, and the coordinates come from the map's
  // answer.
  expect(minCache.get('location')).toEqual({ ...address, address: '浙江省杭州市西湖区', ...phone })

  const finding = useLocationStore().shopAt(address)
  // The place changes while the second lookup is under way, so the coordinates that arrive later
  // must not overwrite it.
  minCache.set('location', before)
  await finding
  expect(minCache.get('location')).toEqual(before)
})
