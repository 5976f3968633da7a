/*
 * Runs the request clients against a fake `send` and checks both directions: what reaches `send`
 * as URL, body and headers, and what the caller gets back for a given answer. Toasts, the page
 * stack and the handler of an expired login are spies, so their calls show which side effects an
 * answer has. The clients share the login, the store and the domain through `minCache`, which is
 * why it is emptied before each test and filled within the tests that need it.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'

/**
 * Vitest moves `vi.mock` calls to the top of the module, so the spies that their factories use
 * have to be created by `vi.hoisted`, which runs as early.
 */
const kit = vi.hoisted(() => ({
  send: vi.fn(),
  showToast: vi.fn(),
  router: {
    pages: [{ id: 'home' }, { id: 'page' }],
    back: vi.fn(),
  },
}))
vi.mock('@/kit/http', () => ({ send: kit.send }))
vi.mock('@/kit/feedback', () => ({ showToast: kit.showToast }))
vi.mock('@/kit/pages', () => ({ router: kit.router }))

/**
 * Imported after the mocks, so that the modules under test get the spies when they load `@/kit`.
 */
const { minCache } = await import('../min-cache')
const { MinRequest, minRequest, onLoginExpired } = await import('./min-request')
const { publishedRequest } = await import('./published-request')
const { refusalTextOf, showError } = await import('../failures')
const handleExpiredLogin = vi.fn()
onLoginExpired(handleExpiredLogin)

/**
 * The answer stays in force for later requests until the next call. Requests get the very same
 * `data` object, which lets tests compare by identity with `toBe`.
 */
const mockResponse = (data: unknown, cookies: string[] = []) =>
  kit.send.mockResolvedValue({ data, cookies, header: {}, statusCode: 200 })
const lastRequest = () => kit.send.mock.lastCall![0]

// Clearing the spies forgets their calls, which the "exactly once" checks rely on. The plain
// success set here keeps an answer of the previous test from leaking into the next.
beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  minCache.clear()
  mockResponse({ code: '0' })
})

describe('responses of the back end', () => {
  test.each([{ code: '0' }, { code: 0 }, { code: '00' }, { code: 200 }, { code: '200' }, { code: '' }, { code: null }])(
    '%o is success',
    async (body) => {
      mockResponse(body)
      // `toBe` demands the same object: a client that returned a corrected copy would fail here.
      await expect(minRequest.get('/a')).resolves.toBe(body)
    },
  )

  // An empty errorMessage is passed over, and `message` comes before `msg`. A statusCode of 500 in
  // the body outweighs the good code "0".
  test.each([
    ['without a code', { message: 'm' }, 'm'],
    ['the most exact message', { code: '1', errorMessage: '', message: 'b', msg: 'c' }, 'b'],
    ['a failure beside a good code', { code: '0', statusCode: 500, msg: 'c' }, 'c'],
    ['a code for the page', { code: '599', message: 'm' }, 'm'],
    ['no message', { code: '1' }, '系统开小差了，请稍后再试'],
    ['a text', '<html>', '系统开小差了，请稍后再试'],
  ])(
    'a failed response shows a single toast, and only once the caller handles the error: %s',
    async (_, body, toast) => {
      mockResponse(body)
      const refusal = await minRequest.get('/a').catch((error) => error)
      expect(refusal).toBe(body)
      expect(kit.showToast).not.toBeCalled()
      showError(refusal)
      // Showing the same record again must not add a second toast. The text "<html>" is left out
      // of this repetition.
      if (typeof refusal === 'object') showError(refusal)
      expect(kit.showToast).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ title: toast }))
    },
  )

  test('an empty response fails', async () => {
    mockResponse(null)
    await expect(minRequest.get('/a')).rejects.toEqual({})
  })
})

describe('publishedRequest', () => {
  // Unlike `showError` above, this client shows no general text when the server sends no message,
  // and it leaves the code 599 to the caller without a toast.
  test.each([
    ['shows the server’s message', { code: '1', message: 'm' }, {}, 'm'],
    ['shows no toast for a code that the caller handles', { code: '599', message: 'm' }, {}, undefined],
    ['shows no toast with `hideErrorMessage`', { code: '1', message: 'm' }, { hideErrorMessage: true }, undefined],
    ['shows no toast if the server sends no message', { code: '1' }, {}, undefined],
  ])('after a refusal, %s', async (_, body, options, toast) => {
    mockResponse(body)
    await expect(publishedRequest.get('/a', {}, options as object)).rejects.toBe(body)
    expect(kit.showToast.mock.lastCall?.[0].title).toBe(toast)
  })

  test('050483 shows its message and then leaves the page', async () => {
    mockResponse({ code: '050483', message: 'm' })
    const refused = vi.fn()
    // Not awaited, because the promise is rejected only after two seconds of the fake clock. The
    // `catch` is attached at once, so the rejection is handled when it comes.
    publishedRequest.get('/a').catch(refused)
    await vi.advanceTimersByTimeAsync(1999)
    expect(kit.showToast.mock.lastCall?.[0].title).toBe('m')
    // After 1999 ms the toast is there, but neither the step back nor the rejection has happened.
    // One more millisecond brings both.
    expect([kit.router.back, refused].map((spy) => spy.mock.calls)).toEqual([[], []])
    await vi.advanceTimersByTimeAsync(1)
    expect(kit.router.back).toBeCalledTimes(1)
    expect(refused).toBeCalledWith({ code: '050483', message: 'm' })
  })
})

// A statusCode of 401 in the body counts even beside the code "0", and 770012 counts as a text and
// as a number.
test.each([
  { statusCode: 401, code: '0' },
  { statusCode: 401, message: '请先登录' },
  { code: '770012' },
  { code: 770012 },
])('%o is handled as an expired login, without a toast', async (body) => {
  mockResponse(body)
  const request = minRequest.get('/a', {}, { isAside: true })
  // The login changes after the request has started. The handler must still get the one that the
  // request began with, here undefined, so that it can tell an outdated login from the present
  // one.
  minCache.set('ut', 'newer')
  await expect(request).rejects.toBe(body)
  // The other arguments are `isAside` from the options and the last entry of the page stack.
  expect(handleExpiredLogin).toHaveBeenCalledExactlyOnceWith(body, undefined, true, kit.router.pages[1])
  showError(body)
  expect(kit.showToast).not.toBeCalled()
  expect(refusalTextOf(body)).toBeUndefined()
})

describe('requests to the back end', () => {
  test('a GET request has its fields and the chosen store in the URL, and leaves the caller’s record unchanged', async () => {
    minCache.set('store', { storeId: 7 })
    const data = { name: '50% & more', ids: [1, 2], none: [], empty: '', filter: { size: 'L' } }
    await minRequest.get('/list?page=1', data)
    // The URL already has a query, so the fields follow with "&". Lists repeat their name, the
    // nested field becomes filter[size] in encoded form, and the empty list and text are left out.
    expect(lastRequest().url).toBe(
      `${location.origin}/list?page=1&name=50%25%20%26%20more&ids=1&ids=2&filter%5Bsize%5D=L&storeId=7`,
    )
    expect(data).not.toHaveProperty('storeId')

    // This path gets no storeId, although a store is chosen.
    await minRequest.get('/search/frontapi/store/list')
    expect(lastRequest().url).toBe(`${location.origin}/search/frontapi/store/list`)
  })

  test('a POST request has its fields in the body, even empty lists', async () => {
    minCache.set('store', { storeId: 7 })
    // The caller's storeId 8 wins over the chosen store 7. In a body an empty list stays, while
    // null is dropped.
    await minRequest.post('/add', { storeId: 8, ids: [], none: null, zero: 0 })
    expect(lastRequest()).toMatchObject({ method: 'POST', data: { storeId: 8, ids: [], zero: 0 }, form: false })
    expect(lastRequest().data).not.toHaveProperty('none')

    await minRequest.post('/add', {}, { contentType: 'fd' })
    expect(lastRequest()).toMatchObject({ form: true, header: { 'Content-Type': 'application/x-www-form-urlencoded' } })
  })

  test('the login goes to the own back end only', async () => {
    await minRequest.get('/a')
    expect(lastRequest().header).not.toHaveProperty('cookie')

    minCache.set('ut', 'token')
    // Of the two cookies with the same name, only the one whose path is /frontier-trade-web is
    // kept. The first request below receives it, and the second sends it.
    mockResponse({ code: 0 }, ['JSESSIONID=abc; Path=/frontier-trade-web; HttpOnly', 'JSESSIONID=other; Path=/'])
    await minRequest.get('/a')
    await minRequest.get('/a')
    expect(lastRequest().header.cookie).toBe('ut=token;JSESSIONID=abc')

    // The login changes while this request is under way. Its answer must not replace the session
    // kept for the former login: once that is back, the last request below still sends abc.
    const late = minRequest.get('/a')
    minCache.set('ut', 'next')
    mockResponse({ code: 0 }, ['JSESSIONID=former; Path=/frontier-trade-web'])
    await late
    minCache.set('ut', 'token')
    mockResponse({ code: 0 })

    await minRequest.get('https://elsewhere.example/a')
    expect(lastRequest()).toMatchObject({ url: 'https://elsewhere.example/a' })
    expect(lastRequest().header).not.toHaveProperty('cookie')

    // The cached domain replaces the page's origin and counts as the own back end, so the cookie
    // goes along. Its closing slash must not double the one of the path.
    minCache.set('accessDomain', 'second.example/')
    await minRequest.get('/a')
    expect(lastRequest()).toMatchObject({
      url: 'https://second.example/a',
      header: { cookie: 'ut=token;JSESSIONID=abc' },
    })
  })

  test('a client for another back end adds the store and normalises responses as well', async () => {
    minCache.set('ut', 'token')
    minCache.set('store', { storeId: 7 })
    const other = new MinRequest()
    // `setConfig` takes a function from the present settings to the new ones. Another baseURL is
    // enough to keep the cookie back, even though a login is cached.
    other.setConfig((config) => ({ ...config, baseURL: 'https://other.example' }))
    mockResponse({ code: '0', data: { price: '1.50' } })
    await expect(other.get('/a')).resolves.toEqual({ code: '0', data: { price: 1.5 } })
    expect(lastRequest().url).toBe('https://other.example/a?storeId=7')
    expect(lastRequest().header).not.toHaveProperty('cookie')
  })
})
