/*
 * Runs the order query against a scripted socket and a mocked `getDetailInfo`. Fake timers make
 * the pauses and timeouts exact, so the tests can compare elapsed seconds and the number of
 * sockets opened.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import socketOrderQuery from './socket-order-query'

type Handler = (value?: unknown) => void
/**
 * `vi.mock` is moved above the imports, so the mocks that its factories use must be hoisted as
 * well.
 */
const backEnd = vi.hoisted(() => ({ connectSocket: vi.fn(), getDetailInfo: vi.fn() }))
vi.mock('@/kit/socket', () => ({ connectSocket: backEnd.connectSocket }))
vi.mock('./my-order', () => ({ getDetailInfo: backEnd.getDetailInfo }))

/** Defines what happens on each connection. `answer` sends a message from the order service. */
function mockConnections(
  simulate: (events: { open: Handler; error: Handler; answer: (message: object) => void }) => void,
) {
  backEnd.connectSocket.mockImplementation(() => {
    const events: Record<string, Handler> = {}
    const registerHandler = (name: string) => (handler: Handler) => void (events[name] = handler)
    // The query registers its handlers after `connectSocket` returns. Without this delay, `events`
    // would still be empty.
    queueMicrotask(() =>
      simulate({
        open: events.open,
        error: events.error,
        answer: (message) => events.message(JSON.stringify(message)),
      }),
    )
    return {
      onOpen: registerHandler('open'),
      onError: registerHandler('error'),
      onMessage: registerHandler('message'),
      onClose: registerHandler('close'),
      // Must return a promise, since the query calls `catch` on the result.
      send: async () => {},
      close: () => {},
    }
  })
}

async function runOrderQuery() {
  const start = Date.now()
  const query = socketOrderQuery('A1').then(([failed]) => ({ failed, seconds: (Date.now() - start) / 1000 }))
  // The query is awaited only after the timers have run. Awaited earlier, it would hang, because
  // the fake clock stands still.
  await vi.runAllTimersAsync()
  return { ...(await query), sockets: backEnd.connectSocket.mock.calls.length }
}
const found = { type: 'QUERY_ORDER', data: { orderCode: 'A1', status: 1010 } }

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // A detail without `orderCode` counts as not found, so the fallback fails unless a test
  // overrides this.
  backEnd.getDetailInfo.mockResolvedValue({ code: '0', data: {} })
})

test('the message about the order ends the query at once, and other messages are ignored', async () => {
  mockConnections(({ open, answer }) => {
    open()
    answer({ type: 'HELLO' })
    answer(found)
  })
  expect(await runOrderQuery()).toEqual({ failed: false, seconds: 0, sockets: 1 })
  expect(backEnd.connectSocket.mock.lastCall![0]).toMatch(/^ws:\/\/[^/]+\/oms-api\/socketServer$/)
})

// State 0 and the foreign order B2 each cost one attempt and a pause of 1 s, so the third socket
// succeeds after 2 s.
test('the order is queried again each second until the service knows it', async () => {
  const messages = [
    { ...found, data: { orderCode: 'A1', status: 0 } },
    { ...found, data: { orderCode: 'B2', status: 1 } },
    found,
  ]
  mockConnections(({ open, answer }) => {
    open()
    answer(messages.shift()!)
  })
  expect(await runOrderQuery()).toEqual({ failed: false, seconds: 2, sockets: 3 })
})

// Four attempts have three pauses between them, and the two detail requests have one: 3 + 1 = 4 s.
test('after four refused connections, the order’s detail is loaded instead, up to twice', async () => {
  mockConnections(({ error }) => error())
  expect(await runOrderQuery()).toEqual({ failed: true, seconds: 4, sockets: 4 })
  expect(backEnd.getDetailInfo).toBeCalledTimes(2)

  backEnd.getDetailInfo.mockResolvedValue({ code: 200, data: { orderCode: 'A1' } })
  // `sockets` is left out because the calls add up over both runs.
  expect(await runOrderQuery()).toMatchObject({ failed: false, seconds: 3 })
})

// Silence ends the socket attempts after 5 s without a retry. The first detail request fails, and
// the second follows 1 s later: 6 s.
test.each([
  ['opens and stays silent', true],
  ['never opens', false],
])('if the connection %s, the order’s detail is loaded instead', async (_, opens) => {
  backEnd.getDetailInfo.mockRejectedValueOnce({}).mockResolvedValueOnce({ code: '0', data: { orderCode: 'A1' } })
  mockConnections(({ open }) => opens && open())
  expect(await runOrderQuery()).toEqual({ failed: false, seconds: 6, sockets: 1 })
})
