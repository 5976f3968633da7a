import { ref, type Ref } from 'vue'
import { showToast } from './feedback'
import { followTouch, onTouchStart } from './follow-touch'
import { hasLostSince } from './network'

/** How far the list must be pulled, in px, before letting go refreshes it. */
export const pullThreshold = 56

/** Something between the finger and the scroller, or the scroller itself, still has to scroll up. */
function isScrolled(target: EventTarget | null, scroller: HTMLElement) {
  for (let element = target as Element | null; element; element = element.parentElement) {
    if (element.scrollTop > 0) return true
    if (element === scroller) return false
  }
  return false
}

export type Pull = ReturnType<typeof usePull>

/**
 * Pull-to-refresh on a scrolling element. The touch listeners are passive, so scrolling never waits for them;
 * `overscroll-behavior-y: contain` keeps the browser's own gesture away. What moves is the caller's matter.
 */
export function usePull(
  scroller: Ref<HTMLElement | null>,
  refresh: () => unknown,
  isEnabled = () => true,
  /** -1: pulled up, at the end of what scrolls. */
  direction: 1 | -1 = 1,
) {
  const distance = ref(0)
  const isRefreshing = ref(false)
  const isDragged = ref(false)
  /** A finger that may yet pull. */
  let start: { x: number; y: number; target: EventTarget | null } | undefined

  function begin({ touches, target }: TouchEvent) {
    const { clientX, clientY } = touches[0]
    const isFree = touches.length === 1 && !isRefreshing.value && isEnabled()
    start = isFree ? { x: clientX, y: clientY, target } : undefined
    if (isFree) followTouch(target!, { move, end, cancel })
  }
  function move({ touches }: TouchEvent) {
    if (!start) return
    // Not before it moves: a tap is answered sooner when nothing is measured at its start.
    if (!isDragged.value && isScrolled(start.target, scroller.value!)) return cancel()
    const { clientX, clientY } = touches[0]
    const way = direction * (clientY - start.y)
    const isOther = way < 0 || scroller.value!.scrollTop > 0 || (!distance.value && Math.abs(clientX - start.x) > way)
    if (isOther) return cancel()
    isDragged.value = true
    distance.value = way < 10 ? 0 : Math.min(160, (way - 10) * 0.45)
  }
  function cancel() {
    start = undefined
    isDragged.value = false
    distance.value = 0
  }
  function end() {
    if (!isDragged.value) return
    if (distance.value >= pullThreshold) void refreshNow()
    else cancel()
  }

  /** Also for a page that refreshes itself with the indicator shown. It always closes again. */
  async function refreshNow() {
    if (isRefreshing.value) return
    start = undefined
    isDragged.value = false
    isRefreshing.value = true
    distance.value = pullThreshold
    const askedAt = performance.now()
    try {
      await refresh()
    } catch {
      // What was refused has been told.
    } finally {
      // The old content stays, and would pass for the new one.
      if (hasLostSince(askedAt)) showToast({ title: '网络不给力，请稍后再试' })
      isRefreshing.value = false
      distance.value = 0
    }
  }

  onTouchStart(scroller, begin)
  return { distance, isRefreshing, isDragged, start: refreshNow }
}
