import { onScopeDispose, ref, watch, type Ref } from 'vue'

interface SnapScroll {
  axis: 'left' | 'top'
  /** Of one item along the axis, in px. */
  size: () => number
  /** The area has come to rest on this item, and no finger holds it. */
  rest?: (index: number) => void
}

/**
 * Knows which item of a snapping scroll area is in the middle. The phone itself does the scrolling, so a flick feels
 * as everywhere else.
 */
export function useSnapScroll(area: Ref<HTMLElement | null>, { axis, size, rest }: SnapScroll) {
  const current = ref(0)
  /** Where the area is being taken: what passes by on the way doesn't count. */
  let target: number | undefined
  let isHeld = false
  let timer: ReturnType<typeof setTimeout> | undefined

  function findNearest() {
    const { scrollLeft, scrollTop, childElementCount } = area.value!
    const index = Math.round((axis === 'left' ? scrollLeft : scrollTop) / size())
    return Math.min(Math.max(index, 0), childElementCount - 1)
  }

  function moveTo(index: number, behavior: ScrollBehavior = 'instant') {
    current.value = target = index
    if (timer) awaitRest() // it was set for the place that is being left
    area.value?.scrollTo({ [axis]: index * size(), behavior })
  }

  function settle(index: number) {
    clearTimeout(timer)
    timer = target = undefined
    current.value = index
    rest?.(index)
  }

  /** Whoever can't wait for the end of a turn gets the item that it is going to, or the one that is passing by. */
  function stop() {
    if (timer || isHeld) settle(target ?? findNearest())
  }

  function awaitRest() {
    clearTimeout(timer)
    timer = isHeld ? undefined : setTimeout(() => settle(findNearest()), 100)
  }

  function scroll() {
    if (target === undefined) current.value = findNearest()
    awaitRest()
  }
  function touchstart() {
    isHeld = true
    target = undefined
  }
  function touchend() {
    isHeld = false
    awaitRest()
  }

  // What isn't drawn can't scroll: it takes its place when its sheet opens, or when the phone is turned.
  const observer = new ResizeObserver(() => moveTo(current.value))
  watch(area, (element) => element && observer.observe(element), { flush: 'post', immediate: true })
  onScopeDispose(() => {
    clearTimeout(timer)
    observer.disconnect()
  })

  return { current, moveTo, stop, listeners: { scroll, touchstart, touchend, touchcancel: touchend } }
}
