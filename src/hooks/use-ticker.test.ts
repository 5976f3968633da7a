/*
 * Checks with fake timers when `useTicker` calls its function. The mocked page stores the handlers
 * that the ticker registers, so a test can hide and show the page by calling them. The effect
 * scope stands in for a component, and `stop` for its unmounting.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { useTicker } from './use-ticker'

const page = vi.hoisted(() => ({ hide: () => {}, show: () => {} }))
vi.mock('@/kit/pages', () => ({
  usePage: () => ({ isTop: { value: true } }),
  onHide: (handler: () => void) => (page.hide = handler),
  onShow: (handler: () => void) => (page.show = handler),
}))

test('a call waits for the response to the one before for 7 seconds, and longer if there is still none', async () => {
  vi.useFakeTimers()
  const responses: (() => void)[] = []
  const load = vi.fn(() => new Promise<void>((respond) => responses.push(respond)))
  const scope = effectScope()
  scope.run(() => useTicker(4000, load).start())
  await vi.advanceTimersByTimeAsync(8000)
  expect(load).toHaveBeenCalledTimes(1)
  responses[0]()
  await vi.advanceTimersByTimeAsync(4000)
  expect(load).toHaveBeenCalledTimes(2)
  // The second call went out at 12 s. The tick at 16 s is skipped after a wait of only 4 s, and
  // the one at 20 s calls again after 8 s.
  await vi.advanceTimersByTimeAsync(8000)
  expect(load).toHaveBeenCalledTimes(3)
  // Now the ticks after 4, 8 and 12 s are all skipped, and only the one after 16 s calls.
  await vi.advanceTimersByTimeAsync(12_000)
  expect(load).toHaveBeenCalledTimes(3)
  await vi.advanceTimersByTimeAsync(4000)
  expect(load).toHaveBeenCalledTimes(4)
  scope.stop()
})

test('ticks only while its page is shown, and at once when the page returns', () => {
  vi.useFakeTimers()
  const tick = vi.fn()
  const scope = effectScope()
  scope.run(() => useTicker(1000, tick).start())
  vi.advanceTimersByTime(2000)
  expect(tick).toHaveBeenCalledTimes(2)

  page.hide()
  // The nine ticks missed here aren't made up for: `show` brings a single call.
  vi.advanceTimersByTime(9000)
  expect(tick).toHaveBeenCalledTimes(2)

  page.show()
  expect(tick).toHaveBeenCalledTimes(3)
  vi.advanceTimersByTime(1000)
  expect(tick).toHaveBeenCalledTimes(4)

  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
