/*
 * Runs the login, registration, profile and order calls against a mocked `send`, so that each test
 * chooses the server's reply and checks what the caller gets or what was sent. The mocks in `kit`
 * come from `vi.hoisted`, because Vitest moves `vi.mock` above the imports, and the factories need
 * them there. All tests share these mocks and the `registration` data, and `beforeEach` restores a
 * successful reply without data.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'

const kit = vi.hoisted(() => ({
  send: vi.fn<(call: object) => Promise<object>>(),
  showToast: vi.fn<() => void>(),
  push: vi.fn<() => void>(),
}))
vi.mock('@/kit/http', () => ({ send: kit.send }))
vi.mock('@/kit/feedback', () => ({ showToast: kit.showToast }))
vi.mock('@/kit/pages', () => ({ router: { pages: [], currentRoute: {}, replace: kit.push } }))
vi.mock('@/utils/device-info', () => ({ deviceInfoText: () => 'fresh phone' }))
// Hands the fields back unencrypted, but still as a promise, like the function that the logins
// await.
vi.mock('@/utils/encrypt-field', () => ({ encryptFields: async (data: object) => data }))

const loginApi = await import('./login')
const profileApi = await import('./profile')
const myOrderApi = await import('./my-order')
const registerApi = await import('./register')
const bindApi = await import('./bind')
const { withLoginInfo } = await import('./login-info')

const storeInfo = { inviteUserId: 7, deviceInfo: 'phone at start', merchantId: 2, storeId: 3, agentUserId: '' }
const registration = withLoginInfo({ captchas: '123456', mobile: 'secret' }, storeInfo)

beforeEach(() => {
  vi.clearAllMocks()
  // Replaces a reply that an earlier test has set for good, such as the 401 of the logout test.
  kit.send.mockResolvedValue({ data: { code: '0' }, cookies: [], header: {} })
})

test('withLoginInfo replaces fields of the call by the login info, and the device info by a fresh one', () => {
  // The later spread wins: `storeId` goes from 1 to 3, and `deviceInfo` from "own" through "phone
  // at start" to "fresh phone".
  expect(withLoginInfo({ mobile: 'secret', storeId: 1, deviceInfo: 'own' }, storeInfo)).toEqual({
    mobile: 'secret',
    inviteUserId: 7,
    merchantId: 2,
    storeId: 3,
    agentUserId: '',
    deviceInfo: 'fresh phone',
  })
})

test.each([
  ['the captcha question', true, () => loginApi.init({ mobile: '13800000000' })],
  ['deleting an order', true, () => myOrderApi.postDeleteOrder({ orderCode: '1' })],
  ['confirming a receipt', false, () => myOrderApi.updateOrderConfirm({ orderCode: '1' })],
  ['a profile', false, () => profileApi.infoUpdate({ nickname: '小明' })],
])('%s is sent as a form: %s', async (_, form, call) => {
  await call()
  expect(kit.send.mock.lastCall![0]).toMatchObject({ method: 'POST', form })
})

// The default reply has the code "0" but no `data`, so a success code alone must not count as a
// login.
test.each([
  ['a password', () => loginApi.password({ ...registration, password: 'secret' })],
  ['a code', () => loginApi.captchas(registration)],
  ['an account of another app', () => loginApi.qq(registration)],
  ['a registration', () => registerApi.captchas(registration)],
  ['a bound number', () => bindApi.mobileCaptchas({ ...registration, unionLoginId: '1' })],
])('logging in by %s fails if the response has no token', async (_, logIn) => {
  vi.useFakeTimers()
  // `allSettled` handles the rejection from the start. Otherwise it could be reported as unhandled
  // while the timers run.
  const outcome = Promise.allSettled([logIn()])
  await vi.runAllTimersAsync()
  vi.useRealTimers()
  await expect(outcome).resolves.toMatchObject([{ status: 'rejected' }])
})

test('a logout after the login has expired doesn’t open the login page', async () => {
  kit.send.mockResolvedValue({ data: { statusCode: 401 }, cookies: [], header: {} })
  await expect(loginApi.logoutUpdate()).resolves.toBeUndefined()
  expect(kit.send).toHaveBeenCalledOnce()
  // `push` is the mock behind `router.replace`, so this covers a redirect by replacement.
  expect(kit.push).not.toHaveBeenCalled()
})

test('a registration with an already registered number returns the response instead of failing', async () => {
  const response = { code: '010124', message: '该手机号已注册' }
  kit.send.mockResolvedValue({ data: response, cookies: [], header: {} })
  await expect(registerApi.captchas(registration)).resolves.toEqual(response)
})

test('a registration with a wrong SMS code fails', async () => {
  const response = { code: '010125', message: '验证码错误' }
  kit.send.mockResolvedValue({ data: response, cookies: [], header: {} })
  await expect(registerApi.captchas(registration)).rejects.toEqual(response)
})

test('a registration whose response got lost is recognised by the registered number, though its SMS code is used up', async () => {
  const registered = { code: '010124', message: '该手机号已注册' }
  const responseWith = (data: object) => ({ data, cookies: [], header: {} })
  // The replies are used up in this order: a lost response, a refusal of the used code, then the
  // registered number, whose code "010124" makes the call resolve.
  kit.send
    .mockRejectedValueOnce(new PhoneError('request:fail'))
    .mockResolvedValueOnce(responseWith({ code: '1', message: '验证码错误' }))
    .mockResolvedValueOnce(responseWith(registered))
  await expect(registerApi.captchas(registration)).resolves.toEqual(registered)
})
