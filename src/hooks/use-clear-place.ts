import { onScopeDispose, watch, type Ref } from 'vue'
import { onPageScroll, onShow, usePage } from '@/kit/pages'

const controls = 'button, a, input, [role=button]'
/** In px, how far a button goes out of the way, and how far it stays away from the others. */
const farthest = 300
const gap = 4

/**
 * A floating button moves up from the buttons beneath it as soon as its page rests. Its place must be given by `bottom`.
 * Whole rows and tiles may lie beneath it: they can be tapped elsewhere.
 */
export function useClearPlace(element: Ref<HTMLElement | null>): void {
  const page = usePage()
  let timer: ReturnType<typeof setTimeout> | undefined
  function settleSoon() {
    clearTimeout(timer)
    if (element.value) timer = setTimeout(settle, 250)
  }

  function settle() {
    const scroller = page?.scroller.value
    const own = element.value
    if (!own || !scroller || !page.isTop.value) return
    const { left, right, bottom, height } = own.getBoundingClientRect()
    const before = parseFloat(own.style.marginBottom || '0')
    const floor = bottom + before
    const isSmall = (box: DOMRect) => box.width < 0.6 * scroller.clientWidth && box.height < 100
    const others = [...scroller.querySelectorAll(controls)]
      .filter((other) => !own.contains(other))
      .map((other) => other.getBoundingClientRect())
      .filter((box) => box.width && isSmall(box) && box.left < right && box.right > left)
      .toSorted((a, b) => b.top - a.top)
    let way = 0
    for (const box of others)
      if (box.top < floor - way && box.bottom > floor - way - height) way = floor - box.top + gap
    if (way > farthest) way = 0
    if (way === before) return
    own.style.marginBottom = way ? `${way}px` : ''
    own.animate([{ translate: `0 ${way - before}px` }, {}], { duration: 200, easing: 'ease-out' })
  }

  const growth = new ResizeObserver(settleSoon)
  watch(
    element,
    (now) => {
      growth.disconnect()
      const content = now && page?.scroller.value?.firstElementChild
      if (content) growth.observe(content)
    },
    { flush: 'post' },
  )
  onPageScroll(settleSoon)
  onShow(settleSoon)
  onScopeDispose(() => {
    clearTimeout(timer)
    growth.disconnect()
  })
}
