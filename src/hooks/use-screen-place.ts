import { onMounted, onScopeDispose, watch, type Ref } from 'vue'
import { nextFrame } from '@/kit/next-task'
import { onShow, usePage } from '@/kit/pages'

/** Measured together once the phone has drawn: each measure before that would lay the page out anew. */
const waiting = new Set<() => void>()
async function measureSoon(measure: () => void) {
  const isDue = waiting.size > 0
  waiting.add(measure)
  if (isDue) return
  await nextFrame()
  const measures = [...waiting]
  waiting.clear()
  for (const measure of measures) measure()
}

/** All that follow their place share their listeners: a scroll leaves the phone little time for each frame. */
const followers = new Set<(isNewScroll: boolean) => void>()
let lastScroll = 0
let isNewScroll = false

function follow({ timeStamp }: Event) {
  if (!followers.size) return
  isNewScroll ||= timeStamp - lastScroll > 200
  lastScroll = timeStamp
  void measureSoon(reportAll)
}
function reportAll() {
  for (const report of followers) report(isNewScroll)
  isNewScroll = false
}
document.addEventListener('scroll', follow, { capture: true, passive: true })
// A drag at the very end scrolls nothing, but it is meant as a scroll. If it was a tap, its answer comes first.
document.addEventListener('touchend', (event) => setTimeout(follow, 300, event), { capture: true, passive: true })

/**
 * Tells where an element stands on the screen, whatever scrolls it: at the start, at every scroll, when it comes into
 * sight and when its page returns. Silent while it isn't drawn, its page isn't on top or `isWanted` says no. Answers with
 * a function that asks for it once the changes under way are drawn.
 */
export function useScreenPlace(
  element: Ref<HTMLElement | null>,
  /** `speed` is in px a millisecond; above 0 the page moves on to its end. */
  look: (box: DOMRect, isNewScroll: boolean, speed: number) => void,
  isWanted: () => unknown = () => true,
): () => void {
  const page = usePage()
  let before: { top: number; time: number } | undefined

  function report(isNewScroll = false) {
    if (page?.isTop.value === false || !isWanted()) return
    const box = element.value?.getBoundingClientRect()
    if (!box?.width) return
    const time = performance.now()
    const speed = before ? (before.top - box.top) / Math.max(time - before.time, 16) : 0
    if (box.top !== before?.top) before = { top: box.top, time }
    look(box, isNewScroll, speed)
  }

  const observer = new IntersectionObserver(() => report())
  watch(
    element,
    (now) => {
      observer.disconnect()
      if (now) observer.observe(now)
    },
    { flush: 'post' },
  )
  onMounted(() => followers.add(report))
  onScopeDispose(() => {
    observer.disconnect()
    followers.delete(report)
  })
  const reportSoon = () => void measureSoon(report)
  onShow(reportSoon)
  return reportSoon
}
