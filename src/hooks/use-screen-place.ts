import { onMounted, onScopeDispose, type Ref } from 'vue'
import { onShow, usePage } from '@/kit/pages'

/**
 * Tells where an element stands on the screen, whatever scrolls it: at the start, at every scroll, and when its size
 * has changed. Silent while the element isn't drawn or its page isn't on top. Answers with a function that tells it now.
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

  // In the next frame: what `look` changes may change the size again.
  const observer = new ResizeObserver(() => requestAnimationFrame(() => report()))
  onMounted(() => {
    report()
    observer.observe(element.value!)
    document.addEventListener('scroll', follow, { capture: true, passive: true })
  })
  onShow(report)
  onScopeDispose(() => {
    observer.disconnect()
    document.removeEventListener('scroll', follow, { capture: true })
  })
  return () => report()
}
