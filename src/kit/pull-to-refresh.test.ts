/*
 * Plays touches on a scroller and follows the pulled distance through drag, refresh and reset.
 * Both tests also lose the network during a refresh, and read the message from the shared
 * `feedback`.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, shallowRef } from 'vue'
import { feedback } from './feedback'
import { rememberNetworkLoss } from './network'
import { usePullToRefresh } from './pull-to-refresh'

test('a pull to refresh ends when the finger is lifted, even if the element beneath it was removed', async () => {
  const scroller = document.createElement('div')
  const tile = scroller.appendChild(document.createElement('p'))
  const refresh = vi.fn(async () => {})
  const pull = effectScope().run(() => usePullToRefresh(shallowRef(scroller), refresh))!
  await nextTick()
  // A plain event with `touches` is enough, since the pull reads nothing else but the target.
  const dispatchTouch = (type: string, clientY: number) =>
    tile.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { touches: [{ clientX: 0, clientY }] }))

  dispatchTouch('touchstart', 0)
  dispatchTouch('touchmove', 100)
  tile.remove()
  // The distance is now (300 - 10) * 0.45 = 130.5, well above the threshold of 56. After the first
  // move it was 40.5.
  dispatchTouch('touchmove', 300)
  expect(pull.distance.value).toBeGreaterThan(100)
  dispatchTouch('touchend', 300)
  expect(refresh).toHaveBeenCalledOnce()
  await vi.waitFor(() => expect(pull.distance.value).toBe(0))
  expect(feedback.toast).toBeUndefined()
  // The pull has ended, so a late move must not start it again.
  dispatchTouch('touchmove', 600)
  expect(pull.distance.value).toBe(0)

  refresh.mockImplementationOnce(async () => rememberNetworkLoss())
  await pull.start()
  expect(feedback.toast?.title).toContain('网络不给力')
})

test('a pull whose request gets lost shows no message once the shopper has left the page', async () => {
  // The previous test has left its message here.
  feedback.toast = undefined
  const scroller = shallowRef<HTMLElement | null>(document.createElement('div'))
  const loseNetwork = async () => {
    // Must happen before `refresh` ends, since the scroller is checked only afterwards.
    scroller.value = null // simulates a page that Vue has removed
    rememberNetworkLoss()
  }
  await effectScope()
    .run(() => usePullToRefresh(scroller, loseNetwork))!
    .start()
  expect(feedback.toast).toBeUndefined()
})
