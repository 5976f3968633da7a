import { onScopeDispose, watch, type Ref } from 'vue'
import { onPageScroll, onShow, usePage, type Page } from '@/kit/pages'

const controls = 'button, a, input, [role=button], [data-press], [data-clear]'
/**
 * Greatest distance in px by which a floating button moves up. If it would have to move further, it stays at its usual
 * place.
 */
const longestShift = 300
/** Distance in px that a floating button keeps from other buttons. */
const gap = 12
/** Share of a button's width that a floating button may cover. The rest is still easy to tap. */
const largestCoveredShare = 0.25
/**
 * Time in ms during which a tap at a floating button's old place still presses the button, after it has moved. The
 * finger may have been on its way there.
 */
const redirectTime = 500

interface FloatingButtons {
  elements: Set<HTMLElement>
  timer?: ReturnType<typeof setTimeout>
  /**
   * Reason for the next check: new elements have appeared, or the page was scrolled. If both have happened, scrolling
   * is the reason, since it also renders new rows.
   */
  cause?: 'added' | 'scrolled'
}
const floatingButtons = new WeakMap<Page, FloatingButtons>()

/**
 * Keeps a floating button, such as "back to top", from covering other buttons of the page: it moves up once the page
 * has stopped moving. The floating button must be positioned by the style `bottom`. Wide rows and high tiles may be
 * covered, since they can be tapped elsewhere. A part of them that must stay free needs the attribute `data-clear`.
 */
export function useAvoidCoveringButtons(element: Ref<HTMLElement | null>): void {
  const page = usePage()
  if (!page) return
  const buttons = floatingButtons.get(page) ?? { elements: new Set() }
  floatingButtons.set(page, buttons)
  function moveButtonsSoon() {
    clearTimeout(buttons.timer)
    if (buttons.elements.size) buttons.timer = setTimeout(moveButtonsAfterAnimations, 250)
  }
  /**
   * Moves the buttons once the animations on the page have ended. Rows that are still sliding in aren't at their final
   * place.
   */
  function moveButtonsAfterAnimations() {
    const elements = [...buttons.elements]
    const isMoving = page!.scroller.value?.getAnimations({ subtree: true }).some(({ effect, playState }) => {
      const { target } = effect as KeyframeEffect
      const isEnding = playState === 'running' && effect!.getComputedTiming().endTime !== Infinity
      return isEnding && !elements.some((own) => own.contains(target))
    })
    if (isMoving) return moveButtonsSoon()
    moveButtonsAside(page!, elements, buttons.cause === 'added')
    buttons.cause = undefined
  }

  const growth = new ResizeObserver(moveButtonsSoon)
  // Checks the buttons again when elements were added. The observer `growth` misses new rows that fill a space reserved
  // for them, since the page's size stays the same.
  const arrivals = new MutationObserver((changes) => {
    if (!changes.some(({ addedNodes }) => [...addedNodes].some((node) => node instanceof HTMLElement))) return
    buttons.cause ??= 'added'
    moveButtonsSoon()
  })
  function stopObserving(old?: HTMLElement | null) {
    if (old) buttons.elements.delete(old)
    growth.disconnect()
    arrivals.disconnect()
  }
  watch(
    element,
    (now, old) => {
      stopObserving(old)
      if (!now) return
      buttons.elements.add(now)
      const scroller = page.scroller.value
      const content = scroller?.firstElementChild
      if (!content) return
      growth.observe(scroller) // notices when the phone's keyboard makes the scrolling area smaller
      growth.observe(content)
      arrivals.observe(content, { childList: true, subtree: true })
    },
    { flush: 'post' },
  )
  onPageScroll(() => {
    buttons.cause = 'scrolled'
    moveButtonsSoon()
  })
  onShow(moveButtonsSoon)
  onScopeDispose(() => stopObserving(element.value))
}

/**
 * Moves each floating button up until it covers no other button. All are moved together, since each alone would avoid
 * the place that another is just leaving. `isSudden` means that the page wasn't being scrolled, so that a finger may
 * already be on its way to a button's old place.
 */
function moveButtonsAside({ scroller: { value: scroller }, isTop }: Page, elements: HTMLElement[], isSudden: boolean) {
  if (!scroller || !isTop.value) return
  const foot = scroller.getBoundingClientRect().bottom
  const floating = elements
    .map((element) => {
      const { left, right, width, height } = element.getBoundingClientRect()
      return { element, left, right, width, height, floor: foot - parseFloat(getComputedStyle(element).bottom) }
    })
    .filter(({ width }) => width)
    .toSorted((a, b) => b.floor - a.floor)
  const occupied: Pick<DOMRect, 'top' | 'bottom' | 'left' | 'right'>[] = [...scroller.querySelectorAll(controls)]
    .filter((control) => !elements.some((element) => element.contains(control)))
    .map((control) => ({ box: control.getBoundingClientRect(), isMarked: control.matches('[data-clear]') }))
    .filter(
      // Leaves out buttons that are 1 px wide, since they exist for screen readers only.
      ({ box, isMarked }) => box.width > 1 && box.height < 100 && (isMarked || box.width < 0.6 * scroller.clientWidth),
    )
    .map(({ box }) => box)

  for (const { element, left, right, height, floor } of floating) {
    const before = parseFloat(element.style.marginBottom || '0')
    let shift = 0
    for (const box of occupied.toSorted((a, b) => b.top - a.top)) {
      const width = Math.min(right, box.right) - Math.max(left, box.left)
      const isCovered = width > largestCoveredShare * (box.right - box.left)
      const isClose = box.top < floor - shift + gap && box.bottom > floor - shift - height - gap
      if (isCovered && isClose) shift = floor - box.top + gap
    }
    if (shift > longestShift) shift = 0
    occupied.push({ left, right, top: floor - shift - height, bottom: floor - shift })
    if (shift === before) continue
    element.style.marginBottom = shift ? `${shift}px` : ''
    const move = element.animate([{ translate: `0 ${shift - before}px` }, {}], { duration: 200, easing: 'ease-out' })
    if (!isSudden) continue
    const redirecting = new AbortController()
    const { signal } = redirecting
    const stopRedirectingTaps = () => redirecting.abort()
    setTimeout(stopRedirectingTaps, redirectTime)
    const redirectTap = (event: MouseEvent) => {
      if (element.contains(event.target as Node)) return
      move.finish()
      const aimedElement = document.elementFromPoint(event.clientX, event.clientY + before - shift)
      if (!element.contains(aimedElement)) return
      event.stopPropagation()
      event.preventDefault()
      aimedElement!.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
    }
    scroller.addEventListener('click', redirectTap, { capture: true, signal })
    scroller.addEventListener('scroll', stopRedirectingTaps, { signal })
  }
}
