import { ref, type Ref } from 'vue'
import { showToast } from './feedback'
import { followTouch, onTouchStart } from './follow-touch'
import { wasNetworkLostSince } from './network'

/**
 * Distance in px by which the spinner or the content has to be pulled, so that `refresh` is called. The finger itself
 * has to move more than twice as far.
 */
export const pullThreshold = 56

/** Whether the touched element, or one around it up to the scroller, can still scroll up. */
function isScrolledDown(target: EventTarget | null, scroller: HTMLElement) {
  for (let element = target as Element | null; element; element = element.parentElement) {
    if (element.scrollTop > 0) return true
    if (element === scroller) return false
  }
  return false
}

export type PullToRefresh = ReturnType<typeof usePullToRefresh>

/**
 * Calls `refresh` when the shopper pulls the content beyond its beginning, such as to reload a list. The caller moves a
 * spinner or the content by the returned `distance`. The element that scrolls needs `overscroll-behavior-y: contain`,
 * which switches off the browser's own gesture.
 */
export function usePullToRefresh(
  scroller: Ref<HTMLElement | null>,
  refresh: () => unknown,
  isEnabled = () => true,
  /**
   * Direction of the pull: 1 for pulling down at the top of the content, -1 for pulling up at its end. For -1,
   * `scroller` must be an element that doesn't scroll itself, and `isEnabled` must check that the end is in view.
   */
  direction: 1 | -1 = 1,
) {
  const distance = ref(0)
  const isRefreshing = ref(false)
  const isDragged = ref(false)
  /** Start of a touch that may become a pull. */
  let start: { x: number; y: number; target: EventTarget | null } | undefined

  function beginPull({ touches, target }: TouchEvent) {
    const { clientX, clientY } = touches[0]
    const mayPull = touches.length === 1 && !isRefreshing.value && isEnabled()
    start = mayPull ? { x: clientX, y: clientY, target } : undefined
    if (mayPull) followTouch(target!, { move: followPull, end: endPull, cancel: cancelPull })
  }
  function followPull({ touches }: TouchEvent) {
    if (!start) return
    // Measures only when the finger moves. At the start of a touch, measuring would delay taps.
    if (!isDragged.value && isScrolledDown(start.target, scroller.value!)) return cancelPull()
    const { clientX, clientY } = touches[0]
    const pulled = direction * (clientY - start.y)
    const isOtherGesture =
      pulled < 0 || scroller.value!.scrollTop > 0 || (!distance.value && Math.abs(clientX - start.x) > pulled)
    if (isOtherGesture) return cancelPull()
    isDragged.value = true
    distance.value = pulled < 10 ? 0 : Math.min(160, (pulled - 10) * 0.45)
  }
  function cancelPull() {
    start = undefined
    isDragged.value = false
    distance.value = 0
  }
  function endPull() {
    if (!isDragged.value) return
    if (distance.value >= pullThreshold) void refreshNow()
    else cancelPull()
  }

  /**
   * Calls `refresh`, and shows the spinner until `refresh` has ended, even if it fails. The caller of
   * `usePullToRefresh` can also start this without a pull.
   */
  async function refreshNow() {
    if (isRefreshing.value) return
    start = undefined
    isDragged.value = false
    isRefreshing.value = true
    distance.value = pullThreshold
    const startedAt = performance.now()
    try {
      await refresh()
    } catch {
      // `refresh` has to show its errors itself.
    } finally {
      // Tells the shopper about the lost network, since the old content would otherwise look as if it were new. If the
      // shopper has left the page, `scroller` is null.
      if (scroller.value && wasNetworkLostSince(startedAt)) showToast({ title: '网络不给力，请稍后再试' })
      isRefreshing.value = false
      distance.value = 0
    }
  }

  onTouchStart(scroller, beginPull)
  return { distance, isRefreshing, isDragged, start: refreshNow }
}
