/*
 * Checks the order in which changes to the same record reach the server, and when a load of that
 * record may run. Each test fakes the clock and the server, starts requests without awaiting them,
 * and then moves the time forward. The names that the server has received by then show what was
 * sent, repeated or held back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { router } from '@/kit/pages'
import { Capacitor } from '@/kit/shell'
import { minCache } from './min-cache'
import { minRequest, type RequestOptions } from './request/min-request'
import { loadAfterChanges, loadToShow } from './send-in-turn'
import { sendOnce, sendWithRetry } from './sending'

beforeEach(() => void vi.useFakeTimers())
// `restoreAllMocks` undoes the spies, but not the stubbed `fetch`, which needs `unstubAllGlobals`.
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

const update = (name: string, options?: RequestOptions) => minRequest.post('/address/update', { name }, options)
/**
 * Both helpers name the record "address", and changes with the same record wait for each other.
 * `update` alone names none, so it doesn't wait.
 */
const updateWithRetry = (name: string) => sendWithRetry((options) => update(name, options), 'address')
const updateOnce = (name: string) =>
  sendOnce({ name, record: 'address', send: (options) => update(name, options), find: async () => undefined })

/** Lets the server respond to the requests after these waits in ms, and to all others at once. Returns their names. */
function mockServer(...waits: number[]) {
  const sentNames: string[] = []
  async function respond(body: unknown, signal?: AbortSignal | null) {
    // Noted before the wait, so the list also contains requests that have no response yet.
    sentNames.push(JSON.parse(String(body)).name)
    await new Promise((resolve, reject) => {
      // Only the `fetch` stub passes a signal. In the phone app's stub, a request runs until its
      // wait is over.
      signal?.addEventListener('abort', reject)
      // The waits are used up in the order in which requests arrive, not in which the test starts
      // them.
      setTimeout(resolve, waits.shift() ?? 0)
    })
  }
  vi.stubGlobal('fetch', async (_: string, { body, signal }: RequestInit) => {
    await respond(body, signal)
    return new Response('{"code":"0"}')
  })
  vi.spyOn(Capacitor, 'nativePromise').mockImplementation(async (_, __, request: any) => {
    await respond(request.data)
    return { data: { code: '0' }, status: 200, headers: {} }
  })
  return sentNames
}

test.each([
  ['repeated', 'browser', updateWithRetry, ['王小名', '王小名', '王小明']],
  ['repeated', 'phone app', updateWithRetry, ['王小名', '王小名', '王小明']],
  ['given up', 'browser', updateOnce, ['王小名', '王小明']],
])(
  'a first change without a response is %s after 30 s, and the second change follows, in the %s',
  async (_, shell, save, names) => {
    vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(shell === 'phone app')
    const sentNames = mockServer(100_000)
    // A change that is given up may reject, and an unhandled rejection would fail the test run.
    void save('王小名').catch(() => {})
    await vi.advanceTimersByTimeAsync(5000)
    const second = save('王小明')
    // The checks come 29 s and 35 s after the first change, just before and after it is given up
    // or repeated. Its own response would take 100 s.
    await vi.advanceTimersByTimeAsync(24_000)
    expect(sentNames).toEqual(['王小名'])
    await vi.advanceTimersByTimeAsync(6000)
    expect(sentNames).toEqual(names)
    await second
  },
)

test('while a second change waits for a slow service, neither the first one nor any other request is given up', async () => {
  // "other" arrives first and so takes the 50 s, longer than the 30 s after which a change is
  // repeated in the test above. The first change takes 20 s, and the second one follows at once.
  const sentNames = mockServer(50_000, 20_000)
  const requests = [updateWithRetry('王小名'), update('other'), updateWithRetry('王小明')]
  await vi.advanceTimersByTimeAsync(50_000)
  await Promise.all(requests)
  expect(sentNames).toEqual(['other', '王小名', '王小明'])
})

test('a record that is loaded during several changes has all of them', async () => {
  const sentNames = mockServer(1000, 1000, 1000)
  void updateWithRetry('王小名')
  const load = vi.fn(async () => {
    // The first load starts another change, so its result may already be out of date. The record
    // therefore has to be loaded a second time, after that change.
    if (load.mock.calls.length === 1) void updateWithRetry('王小明')
    return sentNames.at(-1)
  })
  const loaded = loadAfterChanges('address', load)
  await vi.advanceTimersByTimeAsync(3000)
  expect(await loaded).toBe('王小明')
  expect(load).toHaveBeenCalledTimes(2)
})

test('the next member’s changes wait for nobody else’s, and a change that has waited isn’t sent in their name', async () => {
  const sentNames = mockServer(10_000)
  minCache.set('ut', 'login 1')
  void updateWithRetry('王小名')
  // Caught right away, since the rejection comes while the clock is being moved, before `waiting`
  // is awaited.
  const waiting = updateWithRetry('王小明').catch((error) => error)
  // Lets the first change go out under the first login before the login is replaced.
  await vi.advanceTimersByTimeAsync(0)
  minCache.set('ut', 'login 2')
  void updateWithRetry('李小红')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await waiting).toMatchObject({ statusCode: 401 })
  expect(sentNames).toEqual(['王小名', '李小红'])
})

test('a change that hangs holds up neither another part of its record nor a page that only shows the record', async () => {
  const sentNames = mockServer(20_000)
  const emit = vi.fn()
  vi.spyOn(router.pages, 'at').mockReturnValue({ emit } as never)
  // "return 1" and "return 2" are parts of the record "return". The first part hangs for 20 s, the
  // second gets its response at once, and both loads below ask for the whole record.
  void sendWithRetry((options) => update('first', options), 'return 1')
  void sendWithRetry((options) => update('second', options), 'return 2')
  const loaded = loadToShow('return', async () => [...sentNames])
  const loadedToEdit = vi.fn()
  void loadAfterChanges('return', async () => loadedToEdit())
  await vi.advanceTimersByTimeAsync(1000)
  expect([await loaded, loadedToEdit.mock.calls, emit.mock.calls]).toEqual([['first', 'second'], [], []])
  await vi.advanceTimersByTimeAsync(19_000)
  // `[[]]` stands for one call without arguments: the load for editing ran once, after the slow
  // change. The page that had shown the record early is now told that it is outdated.
  expect([loadedToEdit.mock.calls, emit.mock.calls]).toEqual([[[]], [['outdated']]])
})
