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
  find: async (before: number) => (await rows()).at(-1 - before),
})

/** Simulates a service for comments. Requests and responses can get lost on the way. */
function comments() {
  const rows = [{ id: 1, text: '谢谢' }]
  const line = { out: 'good', back: 'good' }
  const send = vi.fn(async (text: string) => {
    if (line.out === 'bad') throw lost
    rows.unshift({ id: rows.length + 1, text })
    if (line.back === 'bad') throw lost
    return rows[0]
  })
  const list = vi.fn(async () => {
    if (line.back === 'bad') throw lost
    return [...rows]
  })
  const say = (text: string) =>
    sendOnce({ name: 'comment 7', content: text, send: () => send(text), ...findByRowCount(list) })
  return { rows, line, send, say }
}

test('after a lost response, the app finds out whether a comment has arrived, even if the same text was sent before', async () => {
  const { line, send, say } = comments()
  line.out = 'bad'
  expect(await outcomeOf(say('谢谢'))).toBe(lost) // the list doesn't show a new comment
  line.out = 'good'
  send.mockImplementationOnce(async (text) => {
    await send.getMockImplementation()!(text)
    throw lost
  })
  expect(await outcomeOf(say('谢谢'))).toEqual({ id: 2, text: '谢谢' })
})

test('after a lost response, the next tap sends nothing before the app knows whether the first request has arrived', async () => {
  const { rows, line, send, say } = comments()
  send.mockImplementationOnce(async (text) => {
    rows.unshift({ id: 2, text })
    line.back = 'bad'
    throw lost
  })
  expect(await outcomeOf(say('你好'))).toBe(lost)
  expect(await outcomeOf(say('你好'))).toBe(lost)
  expect(send).toHaveBeenCalledTimes(1)
  line.back = 'good'
  expect(await outcomeOf(say('你好'))).toEqual({ id: 2, text: '你好' })
  expect(send).toHaveBeenCalledTimes(1)

  // A different text is a new comment, so it is sent at once.
  send.mockImplementationOnce(async (text) => {
    rows.unshift({ id: 3, text })
    line.back = 'bad'
    throw lost
  })
  await outcomeOf(say('一'))
  line.back = 'good'
  expect(await outcomeOf(say('二'))).toEqual({ id: 4, text: '二' })
  expect(rows).toHaveLength(4)
})

test('the next tap finds a request that has arrived late, instead of sending it again', async () => {
  const { rows, send, say } = comments()
  send.mockRejectedValueOnce(lost)
  expect(await outcomeOf(say('你好'))).toBe(lost)
  rows.unshift({ id: 2, text: '你好' })
  expect(await outcomeOf(say('你好'))).toEqual({ id: 2, text: '你好' })
  expect(send).toHaveBeenCalledTimes(1)
})

test('if an earlier withdrawal has arrived late, the next tap reports it instead of paying again', async () => {
  const paid = [1]
  const pay = vi.fn(async () => void paid.push(1))
  const withdraw = () =>
    outcomeOf(sendOnce({ name: 'withdrawal', send: pay, ...findByRowCount(async () => paid), earlier: '已提交' }))
  pay.mockRejectedValueOnce(lost)
  expect(await withdraw()).toBe(lost)
  paid.push(1)
  expect(hasArrivedEarlier(await withdraw())).toBe(true)
  expect(pay).toHaveBeenCalledTimes(1)
  await withdraw()
  expect(paid).toHaveLength(3)
})

test('a withdrawal that starts while another one is on its way reports that one instead of paying again', async () => {
  const paid = [1]
  const pay = vi.fn(async () => void (await pause(5000), paid.push(1)))
  const withdraw = () =>
    outcomeOf(sendOnce({ name: 'withdrawal', send: pay, ...findByRowCount(async () => paid), earlier: '已提交' }))
  const [first, second] = await Promise.all([withdraw(), withdraw()])
  expect([first, hasArrivedEarlier(second), paid.length]).toEqual([undefined, true, 2])
  await withdraw()
  expect(paid).toHaveLength(3)
})

test('two taps at the same time send only one comment', async () => {
  const { rows, say } = comments()
  await outcomeOf(Promise.all([say('你好'), say('你好')]))
  expect(rows).toHaveLength(2)
})

test('a refused request is neither repeated nor looked for in the list', async () => {
  const find = vi.fn()
  const send = vi.fn().mockRejectedValue(refusal)
  expect(await outcomeOf(sendOnce({ name: 'a', send, find }))).toBe(refusal)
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
    const act = () => outcomeOf(sendOnce({ name: 'a', before, send, find }))
    // The app can't find out whether the first request has arrived, so the next tap sends again.
    expect([isOutcomeUnknown(await act()), await act()]).toEqual([true, 'done'])
    expect(waited).toBeLessThanOrEqual(2000)
  }
  const send = vi.fn()
  for (const before of sendsWithoutResponse.slice(0, 2))
    await outcomeOf(sendOnce({ name: 'b', waits: true, before, send, find }))
  expect([send, find].map(({ mock }) => mock.calls.length)).toEqual([0, 0])
})

test('with `waits`, a refused list doesn’t stop the second tap, but after a lost request the shopper has to see the list first', async () => {
  const before = vi.fn<() => Promise<number>>().mockRejectedValue(refusal)
  const send = vi.fn().mockResolvedValue('paid')
  const pay = () =>
    outcomeOf(sendOnce({ name: 'payout', place: 'crashRecord', waits: true, before, send, find: async () => false }))
  expect([await pay(), await pay(), await pay()]).toEqual([refusal, 'paid', refusal])

  send.mockRejectedValueOnce(lost)
  expect([isOutcomeUnknown(await pay()), isOutcomeUnknown(await pay()), isOutcomeUnknown(await pay())]).toEqual([
    true,
    true,
    true,
  ])
  expect(send).toHaveBeenCalledTimes(2)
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
    const find = vi.fn().mockRejectedValueOnce(lost).mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
    find.mockRejectedValue(response)
    const send = vi.fn().mockResolvedValue('done').mockRejectedValueOnce(lost)
    const act = () => outcomeOf(sendOnce({ name: `${waits}`, waits, before: async () => 4, send, find }))
    const outcomes = [await act(), await act(), await act()]
    expect([outcomes[0], isOutcomeUnknown(outcomes[1]), outcomes[2] === 'done']).toEqual([lost, true, !waits])
  }
})

test('once the shopper has seen the list, the same comment counts as a new one', async () => {
  const { rows, line, send } = comments()
  const list = async () => (line.back === 'bad' ? Promise.reject(lost) : [...rows])
  const say = () =>
    outcomeOf(sendOnce({ name: 'a', place: 'MyNewsList', send: () => send('好'), ...findByRowCount(list) }))
  line.back = 'bad'
  const picture = { ...findByRowCount(async () => rows) }
  await outcomeOf(sendOnce({ name: 'a', place: 'MyNewsList', send: () => send('好'), ...picture, find: list as never }))
  line.back = 'good'
  forgetUnsettledShownOn('MyNewsCenter')
  expect(await say()).toMatchObject({ id: 2 })
  expect(rows).toHaveLength(2)

  line.back = 'bad'
  await outcomeOf(sendOnce({ name: 'a', place: 'MyNewsList', send: () => send('好'), ...picture, find: list as never }))
  line.back = 'good'
  forgetUnsettledShownOn('MyNewsList')
  expect(await say()).toMatchObject({ id: 4 })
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
  const breakDown = () => Promise.reject({ message: '系统异常' })
  expect(await outcomeOf(sendWithRetry(vi.fn(async () => 'saved').mockImplementationOnce(breakDown)))).toBe('saved')
  expect(await outcomeOf(sendOnce({ name: 'like 7', send: breakDown, find: async () => 'liked' }))).toBe('liked')
  await loadInTime(load)
  await outcomeOf(sendOnce({ name: 'a', send: () => Promise.reject(lost), find: load }))
  await vi.runAllTimersAsync()
  expect(endsByItself).toHaveBeenCalledOnce()
})

test('if a lost try has used up the SMS code, the shopper is told so, unless the server shows that the request has arrived', async () => {
  const isSpent = { code: '1', message: '验证码错误' }
  const prove = (send: () => Promise<unknown>, find?: () => Promise<unknown>, proof = '123456') =>
    outcomeOf(sendProven({ name: 'a', proof, send, find, spent: '请重新获取' }))
  const send = () => vi.fn().mockRejectedValue(isSpent).mockRejectedValueOnce(lost)
  expect(await prove(send(), async () => 'registered')).toBe('registered')
  const failure = await prove(send())
  expect([isOutcomeUnknown(failure), refusalTextOf(failure)]).toEqual([true, '请重新获取'])

  const silence = vi.fn().mockRejectedValue(lost)
  const spent = vi.fn().mockRejectedValue(isSpent)
  expect(await prove(silence)).toBe(lost)
  expect(await prove(spent, undefined, '654321')).toBe(isSpent)
  expect(await prove(spent, async () => 'registered')).toBe('registered')
  expect(await prove(spent, async () => 'registered')).toBe(isSpent)
  expect(spent).toHaveBeenCalledTimes(3)
})

test('a check that hangs frees the button within 20 s, and stops the next try only if the network is down', async () => {
  for (const isOnline of [false, true]) {
    vi.spyOn(minRequest, 'get').mockRejectedValue(isOnline ? { status: 404 } : lost)
    const send = vi.fn().mockResolvedValue('done').mockRejectedValueOnce(lost)
    const act = () => outcomeOf(sendOnce({ name: `${isOnline}`, send, find: () => new Promise<never>(() => {}) }))
    const start = Date.now()
    expect(isOutcomeUnknown(await act())).toBe(isOnline)
    expect(Date.now() - start).toBeLessThan(20_000)
    expect((await act()) === 'done').toBe(isOnline)
  }
})

test('a second comment is sent at once while the first is on its way, and isn’t mistaken for it', async () => {
  const { rows, line, send, say } = comments()
  let lose!: (error: unknown) => void
  send.mockImplementationOnce(() => new Promise((_, reject) => (lose = reject)))
  const first = outcomeOf(say('一'))
  expect(await outcomeOf(say('二'))).toMatchObject({ text: '二' })
  lose(lost)
  expect(isOutcomeUnknown(await first)).toBe(true)
  expect(await outcomeOf(say('一'))).toMatchObject({ id: 3, text: '一' })

  // A second comment is also sent at once while the app still checks whether the first one has arrived.
  send.mockRejectedValueOnce(lost)
  line.back = 'bad'
  const third = say('三').catch((error) => error)
  await vi.advanceTimersByTimeAsync(500)
  line.back = 'good'
  await say('四')
  await vi.runAllTimersAsync()
  expect([isOutcomeUnknown(await third), rows.length]).toEqual([true, 4])
})

const slowly = () => pause(500).then(() => [])
test.each([
  ['a setting whose answer got lost', (send: () => Promise<unknown>) => sendWithRetry(send), 1],
  ['what a code proves', (send: () => Promise<unknown>) => sendProven({ name: 'bind', proof: 1, send }), 1],
  [
    'a payout that waits for its question',
    (send: () => Promise<unknown>) =>
      sendOnce({ name: 'withdrawal', send, before: slowly, find: async () => false, waits: true }),
    0,
  ],
])('%s isn’t sent in the name of a member who has logged in meanwhile', async (_, begin, sent) => {
  minCache.set('ut', 'login 3')
  const send = vi.fn(() => Promise.reject(lost))
  const request = begin(send)
  minCache.set('ut', 'login 4')
  expect(hasLoginExpired(await outcomeOf(request)), 'and the next one reads nothing of it').toBe(true)
  expect(send).toHaveBeenCalledTimes(sent)
})

test('the note about a lost request doesn’t reveal the mobile number, since it fits more than 50,000 others', async () => {
  async function noteOf(mobile: string) {
    minCache.clear()
    minCache.set('mobile', mobile)
    const proof = { mobile, captchas: '123456' }
    await outcomeOf(sendProven({ name: 'number', proof, send: () => Promise.reject(lost) }))
    return minCache.get('unsettledDeeds')![0]
  }
  const note = await noteOf('13800000000')
  const every10000th = Array.from({ length: 700_000 }, (_, at) => String(13_000_000_007 + 10_000 * at))
  const fitting = every10000th.filter((mobile) => digest(mobile).endsWith(note.by.mobile!))
  expect(fitting.length).toBeGreaterThan(5)
  expect(await noteOf(fitting[0])).toEqual(note)
})
