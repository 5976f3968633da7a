/*
 * Runs the functions of `./sending` against mocks that lose, refuse or delay requests, and checks
 * what the shopper gets and how often a request goes out. Many tests tap several times in a row,
 * since a tap without a response can leave a note in `minCache` that decides what the next tap
 * does. The clock is fake, and `outcomeOf` runs it to the end, so pauses and time limits pass at
 * once. It also turns a failure into a plain value, so that results and errors are compared in the
 * same way.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { showToast } from '@/kit/feedback'
import * as http from '@/kit/http'
import { hasLoginExpired, refusalTextOf } from './failures'
import { minCache } from './min-cache'
import { pause } from './pause'
import { minRequest } from './request/min-request'
import { digest } from './current-user'
import {
  loadInTime,
  forgetUnsettledShownOn,
  hasArrivedEarlier,
  isOutcomeUnknown,
  sendWithRetry,
  sendOnce,
  sendProven,
} from './sending'

beforeEach(() => {
  vi.useFakeTimers()
  // Notes about lost requests are kept here, and several tests share a name such as "a". A
  // leftover note could make `sendOnce` call `find` before it sends. What `./sending` keeps in its
  // own variables, such as refusals of `before`, isn't cleared.
  minCache.clear()
})
const lost = new PhoneError('request:fail')
const refusal = { code: '1', message: '已售罄' }
const outcomeOf = async (promise: Promise<unknown>) => {
  const result = promise.catch((error) => error)
  await vi.runAllTimersAsync()
  return result
}

/** Recognises a new row by the length of the list. Works for lists that only grow, with the latest row first. */
const findByRowCount = <Row>(rows: () => Promise<Row[]>) => ({
  before: async () => (await rows()).length,
  // Counts from the end, where the old rows are. With 1 row before and 2 now, `at(-2)` is the new
  // first row. With still 1 row it is `undefined`, so nothing has arrived. After two additions it
  // is the older of the new rows.
  find: async (before: number) => (await rows()).at(-1 - before),
})

/** Simulates a service for comments. Requests and responses can get lost on the way. */
function makeCommentService() {
  const rows = [{ id: 1, text: '谢谢' }]
  const connection = { out: 'good', back: 'good' }
  const send = vi.fn(async (text: string) => {
    // A bad way out loses the comment before it is stored. A bad way back loses only the response,
    // after the row has been added.
    if (connection.out === 'bad') throw lost
    rows.unshift({ id: rows.length + 1, text })
    if (connection.back === 'bad') throw lost
    return rows[0]
  })
  const list = vi.fn(async () => {
    if (connection.back === 'bad') throw lost
    return [...rows]
  })
  const sendComment = (text: string) =>
    sendOnce({ name: 'comment 7', content: text, send: () => send(text), ...findByRowCount(list) })
  return { rows, connection, send, sendComment }
}

test('after a lost response, the app finds out whether a comment has arrived, even if the same text was sent before', async () => {
  const { connection, send, sendComment } = makeCommentService()
  connection.out = 'bad'
  expect(await outcomeOf(sendComment('谢谢'))).toBe(lost) // the list of comments doesn't show a new one
  connection.out = 'good'
  send.mockImplementationOnce(async (text) => {
    // Stores the row as usual and loses only this response. With `connection.back` set to "bad",
    // `find` couldn't read the list either.
    await send.getMockImplementation()!(text)
    throw lost
  })
  expect(await outcomeOf(sendComment('谢谢'))).toEqual({ id: 2, text: '谢谢' })
})

test('after a lost response, the next tap sends nothing before the app knows whether the first request has arrived', async () => {
  const { rows, connection, send, sendComment } = makeCommentService()
  send.mockImplementationOnce(async (text) => {
    rows.unshift({ id: 2, text })
    // From here on the list fails as well, so all three tries of `find` get lost and the note with
    // the old count of 1 stays.
    connection.back = 'bad'
    throw lost
  })
  expect(await outcomeOf(sendComment('你好'))).toBe(lost)
  expect(await outcomeOf(sendComment('你好'))).toBe(lost)
  expect(send).toHaveBeenCalledTimes(1)
  connection.back = 'good'
  expect(await outcomeOf(sendComment('你好'))).toEqual({ id: 2, text: '你好' })
  expect(send).toHaveBeenCalledTimes(1)

  // A different text is a new comment, so it is sent at once.
  send.mockImplementationOnce(async (text) => {
    rows.unshift({ id: 3, text })
    connection.back = 'bad'
    throw lost
  })
  await outcomeOf(sendComment('一'))
  connection.back = 'good'
  // The note about "一" has other content, so `find` isn't called for it. `before` counts three
  // rows, and the new one gets id 4.
  expect(await outcomeOf(sendComment('二'))).toEqual({ id: 4, text: '二' })
  expect(rows).toHaveLength(4)
})

test('the next tap finds a request that has arrived late, instead of sending it again', async () => {
  const { rows, send, sendComment } = makeCommentService()
  send.mockRejectedValueOnce(lost)
  expect(await outcomeOf(sendComment('你好'))).toBe(lost)
  // The note still holds the count from before the first tap, 1, so `find` recognises this row
  // although it came after the error.
  rows.unshift({ id: 2, text: '你好' })
  expect(await outcomeOf(sendComment('你好'))).toEqual({ id: 2, text: '你好' })
  expect(send).toHaveBeenCalledTimes(1)
})

test('if an earlier withdrawal has arrived late, the next tap reports it instead of paying again', async () => {
  const paid = [1]
  const pay = vi.fn(async () => void paid.push(1))
  const withdraw = () =>
    outcomeOf(
      sendOnce({ name: 'withdrawal', send: pay, ...findByRowCount(async () => paid), earlierMessage: '已提交' }),
    )
  pay.mockRejectedValueOnce(lost)
  expect(await withdraw()).toBe(lost)
  paid.push(1)
  // The request has no `content`, so the app can't tell whether the shopper wants the same
  // withdrawal or another one. It therefore throws the message instead of returning the earlier
  // result.
  expect(hasArrivedEarlier(await withdraw())).toBe(true)
  expect(pay).toHaveBeenCalledTimes(1)
  // Finding the earlier withdrawal has removed its note, so this tap really pays, and the list
  // grows from 2 to 3.
  await withdraw()
  expect(paid).toHaveLength(3)
})

test('a withdrawal that starts while another one is on its way reports that one instead of paying again', async () => {
  const paid = [1]
  const pay = vi.fn(async () => void (await pause(5000), paid.push(1)))
  const withdraw = () =>
    outcomeOf(
      sendOnce({ name: 'withdrawal', send: pay, ...findByRowCount(async () => paid), earlierMessage: '已提交' }),
    )
  // The second call remembers the first as under way and waits for its turn. When that comes after
  // 5 s, the first has arrived, so the second is refused without a call of `pay`.
  const [first, second] = await Promise.all([withdraw(), withdraw()])
  expect([first, hasArrivedEarlier(second), paid.length]).toEqual([undefined, true, 2])
  await withdraw()
  expect(paid).toHaveLength(3)
})

test('two taps at the same time send only one comment', async () => {
  const { rows, sendComment } = makeCommentService()
  // The content is the same, so the second call returns the promise of the first.
  await outcomeOf(Promise.all([sendComment('你好'), sendComment('你好')]))
  expect(rows).toHaveLength(2)
})

test('a refused request is neither repeated nor looked for in the list', async () => {
  const find = vi.fn()
  const send = vi.fn().mockRejectedValue(refusal)
  expect(await outcomeOf(sendOnce({ name: 'a', send, find }))).toBe(refusal)
  // The refusal has removed the note that was saved before sending, so this request is sent like a
  // first one.
  expect(await outcomeOf(sendOnce({ name: 'a', send, find }))).toBe(refusal)
  expect(find).not.toHaveBeenCalled()
  expect(await outcomeOf(sendWithRetry(send))).toBe(refusal)
  expect(send).toHaveBeenCalledTimes(3)
})

test('a first request is sent within 2 s even if the earlier rows fail to load, but not at all with `waits`', async () => {
  const sendsWithoutResponse = [
    () => Promise.reject(refusal),
    () => Promise.reject(lost),
    () => new Promise<never>(() => {}),
  ]
  const find = vi.fn()
  for (const before of sendsWithoutResponse) {
    const start = Date.now()
    let waited = Infinity
    const send = vi.fn().mockResolvedValue('done')
    send.mockImplementationOnce(async () => {
      waited = Date.now() - start
      throw lost
    })
    // Without an earlier state, `find` would have nothing to compare with. It is never called, and
    // no note is left to hold up the second tap.
    const sendRequest = () => outcomeOf(sendOnce({ name: 'a', before, send, find }))
    // The app can't find out whether the first request has arrived, so the next tap sends again.
    expect([isOutcomeUnknown(await sendRequest()), await sendRequest()]).toEqual([true, 'done'])
    expect(waited).toBeLessThanOrEqual(2000)
  }
  // The `before` that never settles is left out here, because with `waits` there is no time limit
  // and the request would hang. The refusal in the first round is remembered, but a lost response
  // in the second still stops the request.
  const send = vi.fn()
  for (const before of sendsWithoutResponse.slice(0, 2))
    await outcomeOf(sendOnce({ name: 'b', waits: true, before, send, find }))
  expect([send, find].map(({ mock }) => mock.calls.length)).toEqual([0, 0])
})

test('with `waits`, a second tap sends even if the list was refused, but after a lost request only once the shopper has seen the list', async () => {
  const before = vi.fn<() => Promise<number>>().mockRejectedValue(refusal)
  const send = vi.fn().mockResolvedValue('paid')
  const pay = () =>
    outcomeOf(
      sendOnce({ name: 'payout', resultPage: 'crashRecord', waits: true, before, send, find: async () => false }),
    )
  // The first refusal is shown and remembered. The second one uses up that memory and lets the
  // request through, so the third is shown again.
  expect([await pay(), await pay(), await pay()]).toEqual([refusal, 'paid', refusal])

  // The last refusal above is remembered, so the next tap gets past `before` and its request is
  // lost. The note then has no earlier state, which leaves the later taps without a way to find
  // out.
  send.mockRejectedValueOnce(lost)
  expect([isOutcomeUnknown(await pay()), isOutcomeUnknown(await pay()), isOutcomeUnknown(await pay())]).toEqual([
    true,
    true,
    true,
  ])
  expect(send).toHaveBeenCalledTimes(2)
  // Opening the page that shows payouts removes the note, and only then may another payout be
  // sent.
  forgetUnsettledShownOn('crashRecord')
  before.mockResolvedValue(4)
  expect(await pay()).toBe('paid')
})

test('if the server can’t tell whether a request has arrived, the shopper reads this once, and the next tap sends it again', async () => {
  const gatewayPage = {}
  for (const [waits, response] of [
    [false, refusal],
    [false, gatewayPage],
    [true, refusal],
  ] as const) {
    // Three losses use up all tries of the first tap's check, so `response` is what the second tap
    // gets.
    const find = vi.fn().mockRejectedValueOnce(lost).mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
    find.mockRejectedValue(response)
    const send = vi.fn().mockResolvedValue('done').mockRejectedValueOnce(lost)
    const sendRequest = () => outcomeOf(sendOnce({ name: `${waits}`, waits, before: async () => 4, send, find }))
    const outcomes = [await sendRequest(), await sendRequest(), await sendRequest()]
    // The second tap forgets the note unless `waits` is set. The third therefore sends and gets
    // "done", or with `waits` asks again and sends nothing.
    expect([outcomes[0], isOutcomeUnknown(outcomes[1]), outcomes[2] === 'done']).toEqual([lost, true, !waits])
  }
})

test('if a gateway has responded in place of the service, the next tap still looks for the request before it sends', async () => {
  const [gatewayPage, rows] = ['<html>502 Bad Gateway</html>', [1]]
  let isDown = false
  const load = async () => (isDown ? Promise.reject(gatewayPage) : [...rows])
  const send = vi.fn(async () => {
    rows.unshift(rows.length + 1)
    // The check within the same tap meets the gateway page too, so the result stays unknown and
    // the note is kept.
    isDown = true
    throw gatewayPage
  })
  const exchange = () => outcomeOf(sendOnce({ name: 'exchange', send, ...findByRowCount(load) }))
  expect(isOutcomeUnknown(await exchange())).toBe(true)
  isDown = false
  expect(isOutcomeUnknown(await exchange())).toBe(false)
  expect(send).toHaveBeenCalledOnce()
})

test('a second address whose response gets lost is found, even if the first one was still being saved', async () => {
  const rows = [1]
  const addAddress = (content: string, send: () => Promise<unknown>) =>
    sendOnce({ name: 'address', record: 'address', content, send, ...findByRowCount(async () => rows) })
  const first = addAddress('一', async () => void (await pause(5000), rows.unshift(3)))
  // Waits for the first address because of `record`, so its `before` counts 2 rows. Afterwards
  // `at(-3)` of the three rows is 4. A count taken at once would have been 1, and `at(-2)` would
  // have returned the first address, 3.
  const second = addAddress('二', () => (rows.unshift(4), Promise.reject(lost)))
  expect(await outcomeOf(Promise.all([first, second]))).toEqual([undefined, 4])
})

test('once the shopper has seen the list, the same comment counts as a new one', async () => {
  const { rows, connection, send } = makeCommentService()
  const list = async () => (connection.back === 'bad' ? Promise.reject(lost) : [...rows])
  const sendComment = () =>
    outcomeOf(sendOnce({ name: 'a', resultPage: 'MyNewsList', send: () => send('好'), ...findByRowCount(list) }))
  connection.back = 'bad'
  // `before` reads the rows directly, since it has to succeed while the connection is bad.
  // Otherwise the note would lack the old count.
  const finder = { ...findByRowCount(async () => rows) }
  await outcomeOf(
    sendOnce({ name: 'a', resultPage: 'MyNewsList', send: () => send('好'), ...finder, find: list as never }),
  )
  connection.back = 'good'
  // This page isn't the `resultPage` of the note, so the note stays, and the next tap finds row 2
  // instead of sending.
  forgetUnsettledShownOn('MyNewsCenter')
  expect(await sendComment()).toMatchObject({ id: 2 })
  expect(rows).toHaveLength(2)

  connection.back = 'bad'
  await outcomeOf(
    sendOnce({ name: 'a', resultPage: 'MyNewsList', send: () => send('好'), ...finder, find: list as never }),
  )
  connection.back = 'good'
  forgetUnsettledShownOn('MyNewsList')
  // With the note gone, the comment is sent again. Had it stayed, `find` would have returned row
  // 3.
  expect(await sendComment()).toMatchObject({ id: 4 })
})

test('a request that may arrive twice is repeated until it gets a response', async () => {
  const send = vi.fn().mockResolvedValue('saved').mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
  expect(await outcomeOf(sendWithRetry(send))).toBe('saved')
})

test('neither repeated requests nor checks in the background replace a toast that is already shown', async () => {
  vi.spyOn(http, 'send').mockResolvedValue({ data: refusal, header: {}, cookies: [], statusCode: 200 })
  const load = () => minRequest.get('/coupons')
  const endsByItself = vi.fn()
  showToast({ title: '添加成功~', callback: endsByItself })
  // A response with a message but without a code doesn't count as a refusal, so `sendWithRetry`
  // repeats the request and `sendOnce` looks for its result.
  const respondWithoutCode = () => Promise.reject({ message: '系统异常' })
  expect(await outcomeOf(sendWithRetry(vi.fn(async () => 'saved').mockImplementationOnce(respondWithoutCode)))).toBe(
    'saved',
  )
  expect(await outcomeOf(sendOnce({ name: 'like 7', send: respondWithoutCode, find: async () => 'liked' }))).toBe(
    'liked',
  )
  await loadInTime(load)
  await outcomeOf(sendOnce({ name: 'a', send: () => Promise.reject(lost), find: load }))
  await vi.runAllTimersAsync()
  expect(endsByItself).toHaveBeenCalledOnce()
})

test('if a lost try has used up the SMS code, the shopper is told so, unless the server shows that the request has arrived', async () => {
  const usedUpRefusal = { code: '1', message: '验证码错误' }
  const sendWithCode = (send: () => Promise<unknown>, find?: () => Promise<unknown>, proof = '123456') =>
    outcomeOf(sendProven({ name: 'a', proof, send, find, unknownOutcomeMessage: '请重新获取' }))
  const mockLostThenRefused = () => vi.fn().mockRejectedValue(usedUpRefusal).mockRejectedValueOnce(lost)
  expect(await sendWithCode(mockLostThenRefused(), async () => 'registered')).toBe('registered')
  // Without `find`, nothing shows whether the lost try succeeded, so the advice replaces the
  // server's misleading message about a wrong code.
  const failure = await sendWithCode(mockLostThenRefused())
  expect([isOutcomeUnknown(failure), refusalTextOf(failure)]).toEqual([true, '请重新获取'])

  const silence = vi.fn().mockRejectedValue(lost)
  const spent = vi.fn().mockRejectedValue(usedUpRefusal)
  expect(await sendWithCode(silence)).toBe(lost)
  // The note left by `silence` belongs to another code, so this refusal is passed on as it is, and
  // the note stays for the next line.
  expect(await sendWithCode(spent, undefined, '654321')).toBe(usedUpRefusal)
  expect(await sendWithCode(spent, async () => 'registered')).toBe('registered')
  // The line above has removed the note. A refusal without an earlier lost try is genuine, so
  // `find` isn't asked.
  expect(await sendWithCode(spent, async () => 'registered')).toBe(usedUpRefusal)
  expect(spent).toHaveBeenCalledTimes(3)
})

test('a check that hangs frees the button within 20 s, and stops the next try only if the network is down', async () => {
  for (const isOnline of [false, true]) {
    // Even a 404 proves that the back end responds, whereas a `PhoneError` means that there is no
    // connection.
    vi.spyOn(minRequest, 'get').mockRejectedValue(isOnline ? { status: 404 } : lost)
    const send = vi.fn().mockResolvedValue('done').mockRejectedValueOnce(lost)
    const sendRequest = () =>
      outcomeOf(sendOnce({ name: `${isOnline}`, send, find: () => new Promise<never>(() => {}) }))
    const start = Date.now()
    expect(isOutcomeUnknown(await sendRequest())).toBe(isOnline)
    // The search ends after 15 s, and the check of the back end takes at most 2 s more, which
    // makes 17 s.
    expect(Date.now() - start).toBeLessThan(20_000)
    expect(isOutcomeUnknown(await sendRequest())).toBe(isOnline)
    // Online, the second tap has given up and removed the note, so this one sends. Offline, the
    // note remains and the tap only searches again.
    expect((await sendRequest()) === 'done').toBe(isOnline)
  }
})

test('a second comment is sent at once while the first is on its way, and isn’t mistaken for it', async () => {
  const { rows, connection, send, sendComment } = makeCommentService()
  let lose!: (error: unknown) => void
  send.mockImplementationOnce(() => new Promise((_, reject) => (lose = reject)))
  const first = outcomeOf(sendComment('一'))
  expect(await outcomeOf(sendComment('二'))).toMatchObject({ text: '二' })
  lose(lost)
  // Both comments were under way together, so a new row could belong to either. With its count of
  // 1, `find` would have returned "二" as the result of "一".
  expect(isOutcomeUnknown(await first)).toBe(true)
  expect(await outcomeOf(sendComment('一'))).toMatchObject({ id: 3, text: '一' })

  // A second comment is also sent at once while the app still checks whether the first one has arrived.
  send.mockRejectedValueOnce(lost)
  connection.back = 'bad'
  // `outcomeOf` would run the clock to the end, but here it moves on by only 500 ms. The `catch`
  // is attached at once, so that a rejection in that time is handled.
  const third = sendComment('三').catch((error) => error)
  await vi.advanceTimersByTimeAsync(500)
  connection.back = 'good'
  await sendComment('四')
  await vi.runAllTimersAsync()
  // The four rows are the original one, "二", "一" and "四". "三" was never stored.
  expect([isOutcomeUnknown(await third), rows.length]).toEqual([true, 4])
})

const loadSlowly = () => pause(500).then(() => [])
test.each([
  ['a setting whose response got lost', (send: () => Promise<unknown>) => sendWithRetry(send), 1],
  ['a request with an SMS code', (send: () => Promise<unknown>) => sendProven({ name: 'bind', proof: 1, send }), 1],
  [
    'a payout that waits for the list of earlier ones',
    (send: () => Promise<unknown>) =>
      sendOnce({ name: 'withdrawal', send, before: loadSlowly, find: async () => false, waits: true }),
    0,
  ],
])('%s isn’t sent in the name of a member who has logged in meanwhile', async (_, begin, sent) => {
  minCache.set('ut', 'login 3')
  const send = vi.fn(() => Promise.reject(lost))
  const request = begin(send)
  // The login changes before any promise continues. The first two requests have already called
  // `send` once by then and must not repeat it, while the payout is still waiting for its turn and
  // must not start.
  minCache.set('ut', 'login 4')
  expect(hasLoginExpired(await outcomeOf(request)), 'and the next one reads nothing of it').toBe(true)
  expect(send).toHaveBeenCalledTimes(sent)
})

test('the note about a lost request doesn’t reveal the mobile number, since it fits more than 50,000 others', async () => {
  async function savedEntryFor(mobile: string) {
    minCache.clear()
    minCache.set('mobile', mobile)
    const proof = { mobile, captchas: '123456' }
    await outcomeOf(sendProven({ name: 'number', proof, send: () => Promise.reject(lost) }))
    // The key is random for each request, so it is left out of the comparison.
    const { idempotencyKey: _, ...entry } = minCache.get('unsettledDeeds')![0]
    return entry
  }
  const savedEntry = await savedEntryFor('13800000000')
  // Takes one in 10,000 of the numbers from 13000000007 up to 19999990007, since trying all of
  // them would take too long.
  const every10000th = Array.from({ length: 700_000 }, (_, index) => String(13_000_000_007 + 10_000 * index))
  const fitting = every10000th.filter((mobile) => digest(mobile).endsWith(savedEntry.by.mobile!))
  // More than 5 hits in this sample stand for more than 50,000 among all numbers.
  expect(fitting.length).toBeGreaterThan(5)
  // The whole note is the same for another fitting number, so the digest of the proof doesn't give
  // the number away either.
  expect(await savedEntryFor(fitting[0])).toEqual(savedEntry)
})
