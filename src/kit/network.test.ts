/*
 * Checks on a fake clock when a lost network counts as back, and that a failed load then runs
 * again. Both tests share the module's state, so their order and waits matter.
 */
import { expect, test, vi } from 'vitest'
import { fetchWithRetry, detectNetworkReturn, rememberNetworkLoss, onNetworkReturn } from './network'

vi.useFakeTimers()
const letTimePass = (ms: number) => vi.advanceTimersByTime(ms)

test('the network counts as back with the first response to a request that was sent after a loss', () => {
  const handleReturn = vi.fn()
  onNetworkReturn(handleReturn)
  const before = performance.now()
  detectNetworkReturn(before)
  letTimePass(10)
  rememberNetworkLoss()
  detectNetworkReturn(before)
  expect(handleReturn).not.toHaveBeenCalled()
  letTimePass(10)
  detectNetworkReturn(performance.now())
  detectNetworkReturn(performance.now())
  expect(handleReturn).toHaveBeenCalledTimes(1)

  // Simulates a service that never responds, while others respond each second.
  for (let second = 0; second < 60; second++) {
    rememberNetworkLoss()
    letTimePass(1000)
    detectNetworkReturn(performance.now())
  }
  // Pauses double from 1 second, so the loop reports after seconds 1, 3, 7, 15 and 31, which makes
  // six calls with the earlier one.
  expect(handleReturn.mock.calls.length).toBeLessThan(8)
})

test('a part of the app that failed to load is fetched again when the network is back', async () => {
  const load = vi.fn().mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValue('part')
  const part = fetchWithRetry(load)
  await vi.advanceTimersByTimeAsync(1000)
  expect(load).toHaveBeenCalledTimes(1)
  rememberNetworkLoss()
  // The first test leaves a pause that ends 3 seconds after its loop. With a shorter wait, the
  // response below would be ignored.
  letTimePass(2000)
  detectNetworkReturn(performance.now())
  expect(await part).toBe('part')
})
