/*
 * Simulates a phone's picker with fake timers and checks when the wait for its result ends. Each
 * test starts a wait, moves the clock between visibility changes or touches, and then looks at the
 * mock that receives the outcome.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { answerOrReturn } from './answer-or-return'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function show(isShown: boolean) {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(isShown ? 'visible' : 'hidden')
  document.dispatchEvent(new Event('visibilitychange'))
}
const touch = () => window.dispatchEvent(new Event('pointerdown'))

/**
 * Waits for a simulated phone, and returns a mock that is called with the outcome. The phone responds after `delay` ms,
 * or never if `delay` is missing.
 */
function wait(delay?: number) {
  const outcome = vi.fn()
  const answer = new Promise((resolve) => delay === undefined || setTimeout(resolve, delay, 'picked'))
  void answerOrReturn(answer).then(outcome)
  return outcome
}

test('what the shopper just closes has no answer, one that was given counts', async () => {
  const closed = wait()
  show(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(closed).not.toHaveBeenCalled()
  show(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect(closed).toHaveBeenCalledExactlyOnceWith(undefined)

  // The result is due at 3300 ms and the app is visible again at 3000, so it comes 300 ms into the
  // one-second grace period and wins over `undefined`.
  const picked = wait(3300)
  show(false)
  await vi.advanceTimersByTimeAsync(3000)
  show(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect(picked).toHaveBeenCalledExactlyOnceWith('picked')
})

test('an iPhone leaves the app in sight: the next touch tells, not the second of an impatient finger', async () => {
  const closed = wait()
  await vi.advanceTimersByTimeAsync(300)
  // At 300 ms this touch falls within the ignored first second; the next one, at 5300 ms, counts.
  touch()
  await vi.advanceTimersByTimeAsync(5000)
  expect(closed).not.toHaveBeenCalled()
  touch()
  // Moves no time, but lets the pending promise callbacks run.
  await vi.advanceTimersByTimeAsync(0)
  expect(closed).toHaveBeenCalledExactlyOnceWith(undefined)
})
