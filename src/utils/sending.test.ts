import { beforeEach, expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import * as feedback from '@/kit/feedback'
import { minCache } from './min-cache'
import { pause } from './pause'
import { byLatestRow, byNewRow, byTotal, isEarlier, sendAgain, sendOnce, sendProven } from './sending'

beforeEach(() => {
  vi.useFakeTimers()
  minCache.clear()
})
const lost = new PhoneError('request:fail')
const refusal = { code: '1', message: '已售罄' }
const settled = async (answer: Promise<unknown>) => {
  const result = answer.catch((error) => error)
  await vi.runAllTimersAsync()
  return result
}

/** A comment that the server may or may not have got. */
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
    sendOnce({ name: 'comment 7', content: text, send: () => send(text), ...byNewRow(list) })
  return { rows, line, send, say }
}

test('after a lost answer the server says what has come of it, also when the same was said before', async () => {
  const { line, send, say } = comments()
  line.out = 'bad'
  expect(await settled(say('谢谢'))).toBe(lost) // and the list doesn't show a new one
  line.out = 'good'
  send.mockImplementationOnce(async (text) => {
    await send.getMockImplementation()!(text)
    throw lost
  })
  expect(await settled(say('谢谢'))).toEqual({ id: 2, text: '谢谢' })
})

test('what nobody could ask about is asked about before the next try, also on another page and after a restart', async () => {
  const { rows, line, send, say } = comments()
  send.mockImplementationOnce(async (text) => {
    rows.unshift({ id: 2, text })
    line.back = 'bad'
    throw lost
  })
  expect(await settled(say('你好'))).toBe(lost)
  expect(await settled(say('你好'))).toBe(lost)
  expect(send).toHaveBeenCalledTimes(1)
  line.back = 'good'
  expect(await settled(say('你好'))).toEqual({ id: 2, text: '你好' })
  expect(send).toHaveBeenCalledTimes(1)

  // Another text is another comment.
  send.mockImplementationOnce(async (text) => {
    rows.unshift({ id: 3, text })
    line.back = 'bad'
    throw lost
  })
  await settled(say('一'))
  line.back = 'good'
  expect(await settled(say('二'))).toEqual({ id: 4, text: '二' })
  expect(rows).toHaveLength(4)
})

test('what comes late is found before the next try', async () => {
  const { rows, send, say } = comments()
  send.mockRejectedValueOnce(lost)
  expect(await settled(say('你好'))).toBe(lost)
  rows.unshift({ id: 2, text: '你好' })
  expect(await settled(say('你好'))).toEqual({ id: 2, text: '你好' })
  expect(send).toHaveBeenCalledTimes(1)
})

test('what may be wanted twice is not sent on top of an earlier one that the shopper knows nothing of', async () => {
  let total = 4
  const pay = vi.fn(async () => void total++)
  const withdraw = () =>
    settled(sendOnce({ name: 'withdrawal', send: pay, ...byTotal(async () => ({ total })), earlier: '已提交' }))
  pay.mockRejectedValueOnce(lost)
  expect(await withdraw()).toBe(lost)
  total++
  expect(isEarlier(await withdraw())).toBe(true)
  expect(pay).toHaveBeenCalledTimes(1)
  await withdraw()
  expect(total).toBe(6)
})

test('what its shopper has left on its way is told as arrived to who asks for another', async () => {
  let total = 4
  const pay = vi.fn(async () => void (await pause(5000), total++))
  const withdraw = () =>
    settled(sendOnce({ name: 'withdrawal', send: pay, ...byTotal(async () => ({ total })), earlier: '已提交' }))
  const [first, second] = await Promise.all([withdraw(), withdraw()])
  expect([first, isEarlier(second), total]).toEqual([undefined, true, 5])
  await withdraw()
  expect(total).toBe(6)
})

test('two taps at once are one', async () => {
  const { rows, say } = comments()
  await settled(Promise.all([say('你好'), say('你好')]))
  expect(rows).toHaveLength(2)
})

test('a refusal is told at once, and is no unknown outcome', async () => {
  const find = vi.fn()
  const send = vi.fn().mockRejectedValue(refusal)
  expect(await settled(sendOnce({ name: 'a', send, find }))).toBe(refusal)
  expect(await settled(sendOnce({ name: 'a', send, find }))).toBe(refusal)
  expect(find).not.toHaveBeenCalled()
  expect(await settled(sendAgain(send))).toBe(refusal)
  expect(send).toHaveBeenCalledTimes(3)
})

test('a question that the server refuses blocks only what nothing else would keep from happening twice', async () => {
  const find = vi.fn().mockRejectedValue(refusal)
  for (const before of [undefined, async () => 4]) {
    const send = vi.fn().mockResolvedValue('done').mockRejectedValueOnce(lost)
    const act = () => settled(sendOnce({ name: 'a', before, send, find }))
    expect([await act(), await act()]).toEqual([lost, before ? refusal : 'done'])
  }
})

test('what may come twice is sent until it is answered', async () => {
  const send = vi.fn().mockResolvedValue('saved').mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
  expect(await settled(sendAgain(send))).toBe('saved')
})

test('of what comes latest first, an older row that moves up is no new one, and neither is what others add', async () => {
  let ids = [4, 3]
  const { before, find } = byLatestRow(
    async () => ids.map((id) => ({ id })),
    ({ id }) => id !== 6,
  )
  const known = await before()
  const found = []
  for (ids of [
    [3, 2],
    [6, 3],
    [6, 5, 4],
  ])
    found.push(await find(known))
  expect(found).toEqual([undefined, undefined, { id: 5 }])
})

test('a proof that the lost first try has used up is told as such, unless the server knows what has come of it', async () => {
  const toast = vi.spyOn(feedback, 'showToast')
  const isSpent = { code: '1', message: '验证码错误' }
  const send = () => vi.fn().mockRejectedValue(isSpent).mockRejectedValueOnce(lost)
  expect(await settled(sendProven(send(), '请重新获取', async () => 'registered'))).toBe('registered')
  expect(toast).not.toHaveBeenCalled()
  expect(await settled(sendProven(send(), '请重新获取'))).toBe(isSpent)
  expect(toast).toHaveBeenCalledExactlyOnceWith({ title: '请重新获取' })

  const wrong = vi.fn().mockRejectedValue(isSpent)
  expect(await settled(sendProven(wrong, '请重新获取'))).toBe(isSpent)
  expect(wrong).toHaveBeenCalledOnce()
  expect(toast).toHaveBeenCalledOnce()
})

test('a line that swallows everything frees the button in time, and the next try asks first', async () => {
  const send = vi.fn().mockRejectedValue(lost)
  const find = vi.fn(() => new Promise<never>(() => {}))
  const start = Date.now()
  expect(await settled(sendOnce({ name: 'a', send, find }))).toBe(lost)
  expect(Date.now() - start).toBeLessThan(20_000)
  await settled(sendOnce({ name: 'a', send, find }))
  expect(send).toHaveBeenCalledOnce()
})
