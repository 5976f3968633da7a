/*
 * Tests `send` and `cookiesOf` without a network: `fetch` is replaced by a mock, whose last call
 * shows what would have been sent. Logins go through the real `document.cookie` of the simulated
 * browser, so cookies, globals and timers are reset after each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { clearCookies } from './cookies'
import { sendEarlyRequest } from './early-responses'
import type { PhoneError } from './failure'
import { cookiesOf, send } from './http'

/**
 * Builds a new `Response` for each call, since a body can be read only once.
 */
const fetched = vi.fn<(url: string, options: RequestInit) => Promise<Response>>(
  async () => new Response('{"code":"0"}'),
)

beforeEach(() => vi.stubGlobal('fetch', fetched))
afterEach(() => {
  clearCookies()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it('sends the login to the app’s own origin only', async () => {
  await send({ url: 'https://elsewhere.example/a', header: { cookie: 'ut=secret' } })
  expect(document.cookie).toBe('')
  expect(fetched.mock.lastCall![1].headers).toEqual({})

  await send({ url: '/a', header: { cookie: 'ut=secret;JSESSIONID=1' } })
  expect(document.cookie).toBe('ut=secret; JSESSIONID=1')
  // A new login replaces the old cookies instead of adding to them, so `JSESSIONID` is gone too.
  await send({ url: '/a', header: { cookie: 'ut=other' } })
  expect(document.cookie).toBe('ut=other')
})

it('hides a login that was made over https from plain http', async () => {
  const setPageUrl = (url: string) =>
    (window as unknown as { happyDOM: { setURL(url: string): void } }).happyDOM.setURL(url)
  const before = location.href
  setPageUrl('https://shop.test/')
  await send({ url: '/a', header: { cookie: 'ut=secret' } })
  expect(document.cookie).toBe('ut=secret')
  setPageUrl('http://shop.test/')
  expect(document.cookie).toBe('')
  setPageUrl(before)
})

it('a request without a login doesn’t send the cookies that the browser still has', async () => {
  await send({ url: '/a', header: { cookie: 'ut=secret' } })
  expect(fetched.mock.lastCall![1].credentials).toBe('same-origin')
  // `document.cookie` still holds `ut=secret` here, which is what makes `send` choose "omit".
  await send({ url: '/a' })
  expect(fetched.mock.lastCall![1].credentials).toBe('omit')
})

it.each([
  [{ form: true, data: { ev: '打开 1', pri: undefined, list: [1] } }, 'ev=%E6%89%93%E5%BC%80+1&list=%5B1%5D'],
  [{ data: { a: [1] } }, '{"a":[1]}'],
])('writes the request body as form data or JSON: %o', async (request, body) => {
  await send({ url: '/a', method: 'POST', ...request })
  expect(fetched.mock.lastCall![1].body).toBe(body)
})

it.each([
  ['a request', () => {}],
  ['a request that index.html has sent before', () => void sendEarlyRequest('/a')],
])('gives up %s after a minute without a response', async (_, sendBefore) => {
  vi.useFakeTimers()
  // Never settles, and serves only the first `fetch`. In the second case that is the early
  // request, which `send` takes over by its address. Its abort signal can't reach that request, so
  // only the race in `send` ends the wait.
  fetched.mockReturnValueOnce(new Promise(() => {}))
  sendBefore()
  const failure = send({ url: '/a' }).catch((error: PhoneError) => error.errMsg)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await failure).toBe('request:fail timeout')
})

it('splits a header with several cookies, but not at the comma in a date', () => {
  const first = 'JSESSIONID=A1; Path=/frontier-trade-web; Expires=Wed, 09 Jun 2027 10:18:14 GMT'
  // A comma separates cookies only if a name and "=" follow directly: ", b=" does, but ", 09 Jun"
  // has a space first.
  expect(cookiesOf({ 'set-cookie': `${first}, b=2; HttpOnly` })).toEqual([first, 'b=2; HttpOnly'])
})
