/*
 * Checks when resultUnlessClosed settles, using fake timers in place of a real phone. Each test
 * starts a wait, then plays the shopper by changing the page's visibility or touching the screen,
 * and moves the clock on between the steps.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { resultUnlessClosed } from './result-unless-closed'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function setAppVisible(isShown: boolean) {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(isShown ? 'visible' : 'hidden')
  document.dispatchEvent(new Event('visibilitychange'))
}
const touchScreen = () => window.dispatchEvent(new Event('pointerdown'))

/**
 * Waits for a simulated phone, and returns a mock that is called with the outcome. The phone responds after `delay` ms,
 * or never if `delay` is missing.
 */
function startWaiting(delay?: number) {
  const outcome = vi.fn()
  const result = new Promise((resolve) => delay === undefined || setTimeout(resolve, delay, 'picked'))
  void resultUnlessClosed(result).then(outcome)
  return outcome
}

test('returns nothing if the shopper closes the phone’s picker, and a choice even if it comes shortly after that', async () => {
  const closed = startWaiting()
  setAppVisible(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(closed).not.toHaveBeenCalled()
  setAppVisible(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect(closed).toHaveBeenCalledExactlyOnceWith(undefined)

  // The app is visible again at 3000 ms, which would end the wait at 4000 ms. The choice arrives
  // at 3300 ms and wins.
  const picked = startWaiting(3300)
  setAppVisible(false)
  await vi.advanceTimersByTimeAsync(3000)
  setAppVisible(true)
  await vi.advanceTimersByTimeAsync(1000)
  expect(picked).toHaveBeenCalledExactlyOnceWith('picked')
})

test('if the app stays visible, a touch means that the phone’s picker was closed, except in the first second', async () => {
  const closed = startWaiting()
  // The touch at 300 ms falls within the first second and is ignored. Without a visibilitychange
  // event no timer starts either, so the wait is still open at 5300 ms.
  await vi.advanceTimersByTimeAsync(300)
  touchScreen()
  await vi.advanceTimersByTimeAsync(5000)
  expect(closed).not.toHaveBeenCalled()
  touchScreen()
  await vi.advanceTimersByTimeAsync(0)
  expect(closed).toHaveBeenCalledExactlyOnceWith(undefined)
})
