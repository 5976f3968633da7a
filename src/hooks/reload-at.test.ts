/*
 * Runs the time hooks on a fake clock and checks to the millisecond when they act. An effect scope
 * takes the place of a component: the alarm behind `reloadAt` starts timers only while its scope
 * is active, and stopping the scope clears them. The clock moves by the async timer functions, so
 * that promises and watchers settle between two timers.
 */
import { effectScope, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import * as http from '@/kit/http'
import { minRequest } from '@/utils/request/min-request'
import { formatTime } from '@/utils/server-time'
import { reloadAt } from './reload-at'
import { useHasPassed } from './use-has-passed'
import { useNewDay } from './use-new-day'

vi.mock('@/kit/http', () => ({ send: vi.fn() }))

beforeEach(() => vi.useFakeTimers({ now: Date.parse('2024-05-01T02:00:00Z') }))
afterEach(() => vi.useRealTimers())

test('reloads at the given time, and repeats this until the response has a new time', async () => {
  const end = ref<string | undefined>(formatTime(Date.now() + 5000))
  const reload = vi
    .fn(async () => (end.value = undefined))
    .mockRejectedValueOnce({ code: '1' })
    .mockResolvedValueOnce(undefined) // this response doesn't change the end time yet
  const scope = effectScope()
  scope.run(() => reloadAt(() => ['', end.value], reload))
  await vi.advanceTimersByTimeAsync(4999)
  expect(reload).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(reload).toHaveBeenCalledTimes(1)
  // As long as the end lies in the past, the pause doubles after each repeat: the reloads come 5,
  // 6 and 8 s after the start. The third one clears the end, so the ten minutes below bring no
  // fourth.
  await vi.advanceTimersByTimeAsync(1000)
  expect(reload).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(reload).toHaveBeenCalledTimes(3)

  let finishReload = () => {}
  // This reload is still running when the scope stops. Once it ends, it calls `alarm.set` again,
  // which must not start a timer that nobody would clear.
  reload.mockReturnValueOnce(new Promise((resolve) => (finishReload = () => resolve(undefined))))
  end.value = formatTime(Date.now() + 10_000)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(reload).toHaveBeenCalledTimes(4)
  scope.stop()
  finishReload()
  await vi.advanceTimersByTimeAsync(0)
  expect(vi.getTimerCount()).toBe(0)
})

test('a refused reload shows a single toast, however often it is repeated', async () => {
  const send = vi.fn(async () => ({ data: { code: '1', message: '维护中' }, cookies: [], header: {}, statusCode: 200 }))
  vi.mocked(http.send).mockImplementation(send)
  const end = formatTime(Date.now() + 1000)
  const scope = effectScope()
  scope.run(() =>
    reloadAt(
      () => end,
      () => minRequest.get('/slots'),
    ),
  )
  await vi.advanceTimersByTimeAsync(1000)
  expect(feedback.toast?.title).toBe('维护中')
  // Only the first reload reports through `showRefusal`; the repeats use `logUnlessRefused`. With
  // the toast cleared, one shown by a repeat would be noticed below. The reloads come 1, 2, 4, 8
  // and 16 s after the start, so the next 20 s contain four repeats.
  feedback.toast = undefined
  await vi.advanceTimersByTimeAsync(20_000)
  expect(send.mock.calls.length).toBeGreaterThan(3)
  expect(feedback.toast).toBeUndefined()
  scope.stop()
})

test('useHasPassed is true from the given time on, and false again if a later time is set', async () => {
  const end = ref(formatTime(Date.now() + 3000))
  const scope = effectScope()
  const hasPassed = scope.run(() => useHasPassed(() => end.value))!
  await vi.advanceTimersByTimeAsync(2999)
  expect(hasPassed.value).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  expect(hasPassed.value).toBe(true)
  // The clock stands at 3 s after the start, so the new end is at 6 s and lies in the future
  // again.
  end.value = formatTime(Date.now() + 3000)
  await nextTick()
  expect(hasPassed.value).toBe(false)
  scope.stop()
})

test('useNewDay calls back at each midnight in the shop’s time zone', async () => {
  vi.setSystemTime(Date.parse('2024-05-01T15:59:00Z')) // 23:59 in Beijing
  const ring = vi.fn()
  const scope = effectScope()
  scope.run(() => useNewDay(ring))
  await vi.advanceTimersByTimeAsync(59_999)
  expect(ring).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(ring).toHaveBeenCalledTimes(1)
  // Beijing's clock doesn't change in summer, so the next midnight is exactly 24 hours after the
  // last.
  await vi.advanceTimersByTimeAsync(24 * 60 * 60 * 1000)
  expect(ring).toHaveBeenCalledTimes(2)
  scope.stop()
})
