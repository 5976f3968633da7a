import { onScopeDispose, watch, type Ref } from 'vue'
import { onPageScroll, onShow, usePage, type Page } from '@/kit/pages'

const controls = 'button, a, input, [role=button], [data-press], [data-clear]'
/** In px, how far a button goes out of the way, and how far it stays away from the others. */
const farthest = 300
const gap = 12
/** How much of a button's width may be hidden: the rest is still easy to hit. */
const most = 0.25
/** In ms, how long a finger that is on its way still means the button that stood there. */
const aim = 500

interface Crowd {
  elements: Set<HTMLElement>
  timer?: ReturnType<typeof setTimeout>
  /** What has moved them: a page that is scrolled draws new rows, too. */
  cause?: 'added' | 'scrolled'
}
/** What floats over each page. */
const crowds = new WeakMap<Page, Crowd>()

/**
 * A floating button moves up from the buttons beneath it as soon as its page rests. Its place must be given by `bottom`.
 * Whole rows and tiles may lie beneath it: they can be tapped elsewhere. What shoppers aim at within them carries
 * `data-clear`.
 */
export function useClearPlace(element: Ref<HTMLElement | null>): void {
  const page = usePage()
  if (!page) return
  const crowd = crowds.get(page) ?? { elements: new Set() }
  crowds.set(page, crowd)
  function settleSoon() {
    clearTimeout(crowd.timer)
    if (crowd.elements.size) crowd.timer = setTimeout(settleAtRest, 250)
  }
  /** Rows that are sliding in are not yet where they will be tapped. */
  function settleAtRest() {
    const elements = [...crowd.elements]
    const isMoving = page!.scroller.value?.getAnimations({ subtree: true }).some((animation) => {
      const { target } = animation.effect as KeyframeEffect
      return animation.effect!.getComputedTiming().endTime !== Infinity && !elements.some((own) => own.contains(target))
    })
    if (isMoving) return settleSoon()
    settle(page!, elements, crowd.cause === 'added')
    crowd.cause = undefined
  }

  const growth = new ResizeObserver(settleSoon)
  // Rows may come into a place that was kept for them. A text that changes, such as a countdown's, moves no button.
  const arrivals = new MutationObserver((changes) => {
    if (!changes.some(({ addedNodes }) => [...addedNodes].some((node) => node instanceof HTMLElement))) return
    crowd.cause ??= 'added'
    settleSoon()
  })
  function leave(old?: HTMLElement | null) {
    if (old) crowd.elements.delete(old)
    growth.disconnect()
    arrivals.disconnect()
  }
  watch(
    element,
    (now, old) => {
      leave(old)
      if (!now) return
      crowd.elements.add(now)
      const scroller = page.scroller.value
      const content = scroller?.firstElementChild
      if (!content) return
      growth.observe(scroller) // a keyboard takes and gives back its lower part
      growth.observe(content)
      arrivals.observe(content, { childList: true, subtree: true })
    },
    { flush: 'post' },
  )
  onPageScroll(() => {
    crowd.cause = 'scrolled'
    settleSoon()
  })
  onShow(settleSoon)
  onScopeDispose(() => leave(element.value))
}

/**
 * The lowest chooses first, and the next ones keep off it, too: each for itself would flee from where another just was.
 * `isSudden`: on a page that rests, the finger may be on its way to them.
 */
function settle({ scroller: { value: scroller }, isTop }: Page, elements: HTMLElement[], isSudden: boolean) {
  if (!scroller || !isTop.value) return
  const foot = scroller.getBoundingClientRect().bottom
  const movers = elements
    .map((element) => {
      const { left, right, width, height } = element.getBoundingClientRect()
      return { element, left, right, width, height, floor: foot - parseFloat(getComputedStyle(element).bottom) }
    })
    .filter(({ width }) => width)
    .toSorted((a, b) => b.floor - a.floor)
  const taken: Pick<DOMRect, 'top' | 'bottom' | 'left' | 'right'>[] = [...scroller.querySelectorAll(controls)]
    .filter((control) => !elements.some((element) => element.contains(control)))
    .map((control) => ({ box: control.getBoundingClientRect(), isMarked: control.matches('[data-clear]') }))
    .filter(
      // One that is a pixel wide is there for readers alone.
      ({ box, isMarked }) => box.width > 1 && box.height < 100 && (isMarked || box.width < 0.6 * scroller.clientWidth),
    )
    .map(({ box }) => box)

  for (const { element, left, right, height, floor } of movers) {
    const before = parseFloat(element.style.marginBottom || '0')
    let way = 0
    for (const box of taken.toSorted((a, b) => b.top - a.top)) {
      const width = Math.min(right, box.right) - Math.max(left, box.left)
      const isHidden = width > most * (box.right - box.left)
      const isClose = box.top < floor - way + gap && box.bottom > floor - way - height - gap
      if (isHidden && isClose) way = floor - box.top + gap
    }
    if (way > farthest) way = 0
    taken.push({ left, right, top: floor - way - height, bottom: floor - way })
    if (way === before) continue
    element.style.marginBottom = way ? `${way}px` : ''
    const move = element.animate([{ translate: `0 ${way - before}px` }, {}], { duration: 200, easing: 'ease-out' })
    if (!isSudden) continue
    const aiming = new AbortController()
    const { signal } = aiming
    const endAim = () => aiming.abort()
    setTimeout(endAim, aim)
    const passOn = (event: MouseEvent) => {
      if (element.contains(event.target as Node)) return
      move.finish()
      const aimed = document.elementFromPoint(event.clientX, event.clientY + before - way)
      if (!element.contains(aimed)) return
      event.stopPropagation()
      event.preventDefault()
      aimed!.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
    }
    scroller.addEventListener('click', passOn, { capture: true, signal })
    scroller.addEventListener('scroll', endAim, { signal })
  }
}
