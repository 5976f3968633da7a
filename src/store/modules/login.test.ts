/*
 * Runs the login store against a real cache and a fresh Pinia, with only the request module
 * replaced by mocks. Before each test, the cache holds nothing but a login token, and each request
 * is answered from a table by a part of its path. Tests that need delays, failures or a server
 * that remembers what was saved swap these answers, often between two calls of the store. Several
 * tests start actions without awaiting them and then log out or start newer ones, so the order of
 * the statements is what they test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { genders } from '@/api/member'
import { PhoneError } from '@/kit/failure'
import { minCache } from '@/utils/min-cache'
import { minRequest } from '@/utils/request/min-request'
import { sendOnce } from '@/utils/sending'
import { useCartStore } from './cart'
import { useLoginStore } from './login'

// Vitest hoists this call above the imports, so the stores get the mocks too. The functions have
// no answers until `beforeEach` provides them.
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get: vi.fn(), post: vi.fn() } }))

/**
 * The first key that the path contains wins, so the order matters: `cart/count/get` also contains
 * `count/get`, and would get the order figures if that key came first.
 */
const responseData: Record<string, unknown> = {
  'info/get': { id: 7, nickname: '新名字' },
  'level/list': [{ id: 1, current: true }],
  'favorite/count': { productCount: 3 },
  'summary/get': { unReadMsgCount: 4 },
  'mywallet/detail': { integration: 50 },
  'cart/count/get': 3,
  'count/get': { unPay: 1, unDelivery: 2, unReceive: 3, unEvaluate: 4, isAfter: 5 },
  getQrImgBase64: 'R0lG',
}
const respondTo = async (path: string) => {
  const key = Object.keys(responseData).find((pathPart) => path.includes(pathPart))
  // A path without an entry still succeeds, with `undefined` as its data.
  return { code: '0', data: responseData[key!] }
}

beforeEach(() => {
  minCache.clear()
  // Must precede the first `useLoginStore()` of a test, since the store copies the token from the
  // cache when it is created.
  minCache.set('ut', 'token')
  setActivePinia(createPinia())
  // The reset also drops recorded calls and unused one-time answers, which would otherwise distort
  // the call counts of the next test.
  vi.mocked(minRequest.get)
    .mockReset()
    .mockImplementation(respondTo as never)
  vi.mocked(minRequest.post)
    .mockReset()
    .mockImplementation(respondTo as never)
})

test('getPersonData reloads the member’s data each time, but the QR code only once', async () => {
  const login = useLoginStore()
  login.member.nickname = '旧名字'
  vi.mocked(minRequest.post).mockResolvedValueOnce({ code: '0', data: '' }) // an empty QR code isn't kept
  await login.getPersonData()
  // `getPersonData` doesn't wait for the QR code, so the test has to. Otherwise, the second call
  // could start before the empty answer was requested.
  await vi.waitFor(() => expect(minRequest.post).toHaveBeenCalledOnce())
  await login.getPersonData()
  await vi.waitFor(() => expect(login.userInfo.qrImgBase64).toBeTruthy())
  await login.getPersonData()
  expect(login.userInfo).toMatchObject({
    id: 7,
    nickname: '新名字',
    levelIn: [{ id: 1 }],
    favorite: { productCount: 3 },
    message: 4,
    wallet: { integration: 50 },
    qrImgBase64: 'data:image/gif;base64,R0lG',
  })
  // The first request returned the empty code and the second the real one. The third
  // `getPersonData` finds a code and sends none.
  expect(minRequest.post).toHaveBeenCalledTimes(2)
})

test('a failed request keeps its earlier figures, and fields that are missing from a response are deleted', async () => {
  const login = useLoginStore()
  await login.getPersonData()
  vi.mocked(minRequest.post).mockReturnValue(new Promise(() => {}) as never) // the picture never comes
  // The wallet fails, the favorites arrive, and the record has only an id. The other responses
  // succeed with `null`.
  vi.mocked(minRequest.get).mockImplementation(async (path) => {
    if (path.includes('mywallet')) throw { code: '1' }
    return path.includes('favorite')
      ? respondTo(path)
      : ({ code: '0', data: path.includes('info/get') ? { id: 8 } : null } as never)
  })
  // Differs from the 3 of the first load, so the check below can tell a reloaded figure from a
  // kept one. The new value stays in the table for the tests that follow.
  responseData['favorite/count'] = { productCount: 5 }
  login.member.qrImgBase64 = ''
  login.member.signature = 'deleted on another phone'
  await login.getPersonData()
  expect(login.userInfo).toMatchObject({ id: 8, wallet: { integration: 50 }, favorite: { productCount: 5 } })
  // An empty summary counts as no messages. It isn't a failure, which would have kept the 4.
  expect(login.userInfo).toMatchObject({ message: 0 })
  expect(login.userInfo.signature).toBeUndefined()
})

test('late responses to an earlier refresh replace none of the newer figures', async () => {
  const login = useLoginStore()
  const refresh = () => Promise.all([login.getPersonData(), login.getOrderCount()])
  const figures = () => [login.userInfo.message, login.userInfo.wallet.integration, login.badgeCount['待付款']]
  let respond!: () => void
  const released = new Promise<void>((resolve) => (respond = resolve))
  vi.mocked(minRequest.get).mockImplementation(async (path) => {
    await released
    // One object serves all figures, as each reads only its own field. If late responses won, the
    // figures would be 1, 1 and 7 instead of 4, 50 and 1.
    return { code: '0', data: path.includes('list') ? [] : { unReadMsgCount: 1, integration: 1, unPay: 7 } } as never
  })
  const earlier = refresh()
  vi.mocked(minRequest.get).mockImplementation(respondTo as never)
  await refresh()
  expect(figures()).toEqual([4, 50, 1])
  respond()
  await earlier
  expect(figures()).toEqual([4, 50, 1])
})

test('a saved profile is shown even if the success code is a number', async () => {
  vi.mocked(minRequest.post).mockResolvedValue({ code: 0, data: null })
  const login = useLoginStore()
  await login.setUserInfo({ nickname: '新名字' })
  expect(login.userInfo.nickname).toBe('新名字')
})

test('a change of the profile isn’t sent for another member who logs in before the record has loaded', async () => {
  const login = useLoginStore()
  // The record has no id yet, so saving must load it first. The logout and the new login run
  // before that response can arrive.
  const saving = login.setUserInfo({ nickname: '新名字' })
  login.logout()
  login.setUt('token of another member')
  await expect(saving).rejects.toBeTruthy()
  expect(minRequest.post).not.toHaveBeenCalledWith(
    expect.stringContaining('info/update'),
    expect.anything(),
    expect.anything(),
  )
})

test('the latest choice stays visible while earlier ones are being saved', async () => {
  let saved = {}
  vi.mocked(minRequest.post).mockImplementation(
    async (_, profile) => ((saved = profile as object), { code: '0', data: null }),
  )
  // Plays a server that returns what was last saved, since `setUserInfo` reloads the record after
  // saving.
  vi.mocked(minRequest.get).mockImplementation(async () => ({ code: '0', data: { id: 7, ...saved } }) as never)
  const login = useLoginStore()
  const shown: unknown[] = []
  const choose = (sex: 0 | 1) => login.setUserInfo({ sex }).then(() => shown.push(login.userInfo.sex))
  const { male, female } = genders
  await Promise.all([male, female, male].map(choose))
  // When the first save ends, female and male are still pending, and the later one wins in
  // `userInfo`. Each choice is an object of its own, so removing the first male leaves the last in
  // place.
  expect(shown).toEqual([male, male, male])
})

test('of two pictures, the one chosen last is shown at once and saved last, even if the first takes longer to upload', async () => {
  const login = useLoginStore()
  let saved = {}
  vi.mocked(minRequest.post).mockImplementation(async (path, data: any) => {
    if (path.includes('info/update')) return ((saved = data), { code: '0', data: null })
    const picture = atob(data.file.split(',')[1])
    // Delays only the first upload. If the changes weren't sent in turn, its address would be
    // saved after that of the second.
    if (picture === 'first') await new Promise((resolve) => setTimeout(resolve, 50))
    return { code: '0', data: { url: `https://${picture}` } }
  })
  const [first, second] = ['first', 'second'].map((name) => `data:text/plain,${name}`)
  const changes = [{ headPicUrl: first }, { headPicUrl: second }, { nickname: '小桃' }].map(login.setUserInfo)
  expect(login.userInfo).toMatchObject({ headPicUrl: second, nickname: '小桃' })
  await Promise.all(changes)
  // The last request changes only the nickname, but sends the whole profile, so it must carry the
  // picture that the second change left in the record.
  expect(saved).toMatchObject({ headPicUrl: 'https://second', nickname: '小桃' })
})

test('a lost connection keeps the login', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(minRequest.get).mockRejectedValue({ errMsg: 'request:fail' })
  expect(await useLoginStore().getUserInfo()).toBeUndefined()
  expect(minCache.get('ut')).toBe('token')
})

test('responses that arrive after the logout don’t bring back the member’s data', async () => {
  const login = useLoginStore()
  const cart = useCartStore()
  // All four requests start while the token is valid, and their responses arrive after `logout`
  // has replaced the state.
  const pending = [login.getUserInfo(), login.getPersonData(), login.getOrderCount(), cart.getCount()]
  login.logout()
  await Promise.all(pending)
  expect(login.userInfo.id).toBe('')
  expect(login.badgeCount).toEqual({})
  expect(cart.count).toBe(0)
})

// The cached number ends in 0000. The same ending keeps it, a masked number with another ending
// empties it, and a full new number replaces it.
test.each([
  ['138****0000', '13800000000'],
  ['139****1111', ''],
  ['13900001111', '13900001111'],
])('with the mobile number %s in the member’s record, the app stores "%s"', (mobile, known) => {
  const login = useLoginStore()
  login.setMobile('13800000000')
  login.saveMember({ ...login.userInfo, id: 3, mobile })
  expect(minCache.get('mobile')).toBe(known)
})

test('a logout deletes the member’s data, but keeps the place without its saved address', async () => {
  const login = useLoginStore()
  const found = { cityName: '上海市', regionName: '浦东新区', longitude: 121, detailAddress: '世纪公园' }
  const address = { id: 3, userName: '林小满', mobile: '13800000000', regionName: '徐汇区', address: '天平路 8 号' }
  minCache.set('position', found)
  minCache.set('location', address)
  minCache.set('myOrderSearch', ['奶粉'])
  login.setMobile('13800000000')
  login.setLoginAPiInfo({ agentUserId: 5 })
  await login.getPersonData()

  login.logout()
  // The address has an id, which marks it as saved, so the phone's position takes its place.
  expect([minCache.get('position'), minCache.get('location')]).toEqual([found, found])
  expect((['ut', 'mobile', 'loginAPiInfo', 'myOrderSearch'] as const).map((key) => minCache.get(key))).toEqual(
    Array(4).fill(undefined),
  )
  expect(login).toMatchObject({ ut: undefined, mobile: '', loginAPiInfo: { agentUserId: '' }, userInfo: { id: '' } })

  // Without an id, the place isn't a saved address and survives the logout, although a position is
  // cached as well.
  const chosen = { cityName: '杭州市', regionName: '西湖区' }
  minCache.set('location', chosen)
  login.logout()
  expect(minCache.get('location')).toEqual(chosen)
})

test('after a logout, a lost request is still recognised for the same member only, and stored without its content', async () => {
  const login = useLoginStore()
  const send = vi.fn(async () => 'sent')
  const mine = { name: 'comment', content: '给小满的生日礼物', send, find: async () => 'arrived' }
  const logInAs = (id: number) => {
    login.setUt(`login ${id}`)
    // Has to follow `setUt`, which deletes the cached `memberId`.
    minCache.set('memberId', id)
  }
  logInAs(3)
  login.setMobile('13800000000')
  // Both sending and looking it up fail, so it stays unknown whether the comment arrived.
  const lost = { ...mine, send: () => Promise.reject(new Error()), find: () => Promise.reject(new PhoneError('')) }
  vi.useFakeTimers()
  await Promise.all([sendOnce(lost).catch(() => {}), vi.runAllTimersAsync()])
  vi.useRealTimers()

  login.logout()
  expect(JSON.stringify(localStorage)).not.toMatch(/小满|13800000000/)
  logInAs(4)
  expect(await sendOnce(mine)).toBe('sent')
  login.logout()
  logInAs(3)
  expect(await sendOnce(mine)).toBe('arrived')
  // Only member 4 has sent the comment. For member 3, `find` reported that the lost one had
  // arrived.
  expect(send).toHaveBeenCalledTimes(1)
})

test('getOrderCount counts the orders of the given source, or of all sources but two', async () => {
  const login = useLoginStore()
  await login.getOrderCount()
  await login.getOrderCount({ source: 17 })
  // The list must match exactly, so any further GET request in this test would break it.
  expect(vi.mocked(minRequest.get).mock.calls.map(([, data]) => data)).toEqual([
    { excludeOrderSourceList: '17,7' },
    { orderSourceList: [17] },
  ])
  expect(login.badgeCount).toEqual({ 待付款: 1, 待发货: 2, 待收货: 3, 待评价: 4, '退款/售后': 5 })
})
