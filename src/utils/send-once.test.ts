/*
 * Runs `sendOnce` against fake `send` and `find` functions, through a lost answer, a server that
 * can't be asked, and a refusal. Fake timers skip the pauses between its questions.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { sendOnce } from './send-once'

beforeEach(() => void vi.useFakeTimers())
const lost = new PhoneError('request:fail')
const settled = async (answer: Promise<unknown>) => {
  // The `catch` is attached before the timers run, or else a rejection meanwhile would count as
  // unhandled.
  const result = answer.catch((error) => error)
  await vi.runAllTimersAsync()
  return result
}

test('after a lost answer the server says what has come of it', async () => {
  const once = sendOnce()
  const send = vi.fn().mockRejectedValue(lost)
  expect(await settled(once(send, async () => 'order'))).toBe('order')
  // It hasn't arrived: the next tap sends it.
  expect(await settled(once(send, async () => undefined))).toBe(lost)
  send.mockResolvedValue('new order')
  // The server has already told that nothing arrived, so `find` isn't called first.
  expect(await settled(once(send, async () => 'unasked'))).toBe('new order')
  expect(send).toHaveBeenCalledTimes(3)
})

test('while the server can’t be asked, nothing is sent again', async () => {
  const once = sendOnce()
  const send = vi.fn().mockRejectedValue(lost)
  const find = vi.fn().mockRejectedValue(lost)
  expect(await settled(once(send, find))).toBe(lost)
  // The first tap got no clear answer, so this one asks again, and fails before it reaches `send`.
  expect(await settled(once(send, find))).toBe(lost)
  find.mockResolvedValue('order')
  expect(await settled(once(send, find))).toBe('order')
  expect(send).toHaveBeenCalledTimes(1)
})

test('a refusal is told at once', async () => {
  const refusal = { code: '1', message: '已售罄' }
  const find = vi.fn()
  expect(await settled(sendOnce()(vi.fn().mockRejectedValue(refusal), find))).toBe(refusal)
  expect(find).not.toHaveBeenCalled()
})
