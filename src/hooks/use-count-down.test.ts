/*
 * Checks the countdowns against a fake clock that starts at 0, so a date is also the time left at
 * the start. The tests read the returned state without a component and move the clock to make it
 * change.
 */
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useCountDown } from './use-count-down'

beforeEach(() => vi.useFakeTimers({ now: 0 }))
afterEach(() => vi.useRealTimers())

const startCountDown = (options: Parameters<typeof useCountDown>[0]) => effectScope().run(() => useCountDown(options))!

test('it is right after the phone has slept', () => {
  // The time left is rounded up to whole seconds, so 600.5 s show as 10:01. After 2 s, 598.5 s are
  // left, shown as 09:59.
  const state = startCountDown({ secondDate: 600_500 })
  expect(state).toMatchObject({ minutes: '10', seconds: '01' })
  vi.advanceTimersByTime(2000)
  expect(state).toMatchObject({ minutes: '09', seconds: '59' })

  // Moves the clock ahead without running the timers. One second later, at 302 s, 298.5 s are
  // left, shown as 04:59.
  vi.setSystemTime(301_000)
  vi.advanceTimersByTime(1000)
  expect(state).toMatchObject({ minutes: '04', seconds: '59' })
})

test('the countdown to the start is followed by the countdown to the end', () => {
  const ends = vi.fn()
  const state = startCountDown({
    firstDate: 5000,
    secondDate: 12_000,
    firstText: '距开始',
    secondText: '距结束',
    firstEndFn: () => ends('first'),
    secondEndFn: () => ends('second'),
    endFn: () => ends('none'),
  })
  expect(state).toMatchObject({ seconds: '05', text: '距开始' })

  vi.advanceTimersByTime(5000)
  expect(ends.mock.calls).toEqual([['first']])
  expect(state).toMatchObject({ seconds: '07', text: '距结束' })

  // Far more than the 7 s left. `endFn` stays uncalled, since the second end starts no further
  // countdown.
  vi.advanceTimersByTime(60_000)
  expect(ends.mock.calls).toEqual([['first'], ['second']])
  expect(state.seconds).toBe('00')
})

test('if both times have passed, calls `endFn` and starts no timer', () => {
  const endFn = vi.fn()
  startCountDown({ firstDate: -5000, secondDate: -1000, endFn })
  expect(endFn).toHaveBeenCalledOnce()
  expect(vi.getTimerCount()).toBe(0)
})
