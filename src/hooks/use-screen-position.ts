import { onMounted, onScopeDispose, watch, type Ref } from 'vue'
import { nextFrame } from '@/kit/next-task'
import { onShow, usePage } from '@/kit/pages'

/**
 * Functions that measure elements. All are called together once the next frame is drawn. Before that, each measurement
 * would make the browser lay out the page again.
 */
const waitingMeasures = new Set<() => void>()
async function measureInNextFrame(measure: () => void) {
  const isDue = waitingMeasures.size > 0
  waitingMeasures.add(measure)
  if (isDue) return
  await nextFrame()
  const measures = [...waitingMeasures]
  waitingMeasures.clear()
  for (const measure of measures) measure()
}

/**
 * Functions that report the place of an element after a scroll. They share the listeners below to save time, since a
 * frame is short while the page scrolls.
 */
const positionReporters = new Set<(isNewScroll: boolean) => void>()
let lastScroll = 0
let isNewScroll = false

function handleScroll({ timeStamp }: Event) {
  if (!positionReporters.size) return
  isNewScroll ||= timeStamp - lastScroll > 200
  lastScroll = timeStamp
  void measureInNextFrame(reportAll)
}
function reportAll() {
  for (const report of positionReporters) report(isNewScroll)
  isNewScroll = false
}
document.addEventListener('scroll', handleScroll, { capture: true, passive: true })
// Treats the end of each touch as a scroll, since a drag at the end of the page fires no `scroll` event, although the
// shopper means to scroll. The delay of 300 ms lets a tap take effect first.
document.addEventListener('touchend', (event) => setTimeout(handleScroll, 300, event), { capture: true, passive: true })

/**
 * Follows the place of an element on the screen, such as the end of a list that loads more rows in time. Calls
 * `handler` with the place at the start, at every scroll, when the element enters or leaves the screen, and when its
 * page is shown again. Returns a function that measures the place again after the next frame.
 */
export function useScreenPosition(
  element: Ref<HTMLElement | null>,
  /**
   * `isNewScroll` is true for the first call after a pause in scrolling. `speed` is in px per millisecond, and above 0
   * while the page scrolls towards its end.
   */
  handler: (box: DOMRect, isNewScroll: boolean, speed: number) => void,
  isActive: () => unknown = () => true,
): () => void {
  const page = usePage()
  let before: { top: number; time: number } | undefined

  function reportPosition(isNewScroll = false) {
    if (page?.isTop.value === false || !isActive()) return
    const box = element.value?.getBoundingClientRect()
    if (!box?.width) return
    const time = performance.now()
    const speed = before ? (before.top - box.top) / Math.max(time - before.time, 16) : 0
    if (box.top !== before?.top) before = { top: box.top, time }
    handler(box, isNewScroll, speed)
  }

  const observer = new IntersectionObserver(() => reportPosition())
  watch(
    element,
    (now) => {
      observer.disconnect()
      if (now) observer.observe(now)
    },
    { flush: 'post' },
  )
  onMounted(() => positionReporters.add(reportPosition))
  onScopeDispose(() => {
    observer.disconnect()
    positionReporters.delete(reportPosition)
  })
  const reportPositionSoon = () => void measureInNextFrame(reportPosition)
  onShow(reportPositionSoon)
  return reportPositionSoon
}
