import { onScopeDispose, ref, watch, type Ref } from 'vue'

interface SnapScroll {
  axis: 'left' | 'top'
  /** Returns the length of an item in px, measured along `axis`. */
  size: () => number
  /** Called when the area has come to rest on an item and no finger touches it. */
  onRest?: (index: number) => void
}

/**
 * Finds the current item of an area whose items snap into place when it is scrolled, such as the wheel of a picker.
 * The phone itself does the scrolling, so that it feels the same as everywhere else.
 */
export function useSnapScroll(area: Ref<HTMLElement | null>, { axis, size, onRest }: SnapScroll) {
  const current = ref(0)
  /** Index to which the app is scrolling the area. Items that are passed on the way don't count. */
  let target: number | undefined
  let isHeld = false
  let timer: ReturnType<typeof setTimeout> | undefined

  function findNearestIndex() {
    const { scrollLeft, scrollTop, childElementCount } = area.value!
    const index = Math.round((axis === 'left' ? scrollLeft : scrollTop) / size())
    return Math.min(Math.max(index, 0), childElementCount - 1)
  }

  function moveTo(index: number, behavior: ScrollBehavior = 'instant') {
    current.value = target = index
    if (timer) finishWhenStill() // restarts the timer, which would end this movement too early
    area.value?.scrollTo({ [axis]: index * size(), behavior })
  }

  function finishScroll(index: number) {
    clearTimeout(timer)
    timer = target = undefined
    current.value = index
    onRest?.(index)
  }

  /**
   * Ends a movement early, such as when the shopper confirms. If the app is scrolling to an item, that item is
   * selected. After a flick by a finger, the nearest item is selected.
   */
  function stop() {
    if (timer || isHeld) finishScroll(target ?? findNearestIndex())
  }

  function finishWhenStill() {
    clearTimeout(timer)
    timer = isHeld ? undefined : setTimeout(() => finishScroll(findNearestIndex()), 100)
  }

  function scroll() {
    if (target === undefined) current.value = findNearestIndex()
    finishWhenStill()
  }
  function touchstart() {
    isHeld = true
    target = undefined
  }
  function touchend() {
    isHeld = false
    finishWhenStill()
  }

  // Scrolls to the current item when the size of the area changes: when its sheet opens, since a hidden area can't be
  // scrolled, or when the phone is turned.
  const observer = new ResizeObserver(() => moveTo(current.value))
  watch(area, (element) => element && observer.observe(element), { flush: 'post', immediate: true })
  onScopeDispose(() => {
    clearTimeout(timer)
    observer.disconnect()
  })

  return { current, moveTo, stop, listeners: { scroll, touchstart, touchend, touchcancel: touchend } }
}
