import { onMounted, onScopeDispose, type Ref } from 'vue'
import { nextFrame } from '@/kit/next-task'
import { usePage } from '@/kit/pages'

/** Measured together once the phone has drawn: each measure before that would lay the page out anew. */
const waiting = new Set<() => void>()
async function measureSoon(measure: () => void) {
  waiting.add(measure)
  await nextFrame()
  const measures = [...waiting]
  waiting.clear()
  for (const measure of measures) measure()
}

/**
 * Tells where an element stands on the screen, whatever scrolls it: at the start, at every scroll, and when it comes
 * into sight. Silent while it isn't drawn or its page isn't on top. Answers with a function that asks for it
 * once the changes under way are drawn.
 */
export function useScreenPlace(
  element: Ref<HTMLElement | null>,
  look: (box: DOMRect, isNewScroll: boolean) => void,
): () => void {
  const page = usePage()
  let lastScroll = 0

  function report(isNewScroll = false) {
    if (!element.value || page?.isTop.value === false) return
    const box = element.value.getBoundingClientRect()
    if (box.width) look(box, isNewScroll)
  }
  function follow({ timeStamp }: Event) {
    report(timeStamp - lastScroll > 200)
    lastScroll = timeStamp
  }

  /** A drag at the very end scrolls nothing, but it is meant as a scroll. If it was a tap, its answer comes first. */
  const followTouch = (event: Event) => void setTimeout(() => follow(event), 300)

  const observer = new IntersectionObserver(() => report())
  onMounted(() => {
    observer.observe(element.value!)
    document.addEventListener('scroll', follow, { capture: true, passive: true })
    document.addEventListener('touchend', followTouch, { capture: true, passive: true })
  })
  onScopeDispose(() => {
    observer.disconnect()
    document.removeEventListener('scroll', follow, { capture: true })
    document.removeEventListener('touchend', followTouch, { capture: true })
  })
  const reportNow = () => report()
  return () => void measureSoon(reportNow)
}
