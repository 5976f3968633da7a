import type { Ref } from 'vue'
import { followTouch, onTouchStart } from '../follow-touch'
import type { Page } from './page'
import { livingPages, router, slideTime } from './router'

const reducedMotion = matchMedia('(prefers-reduced-motion: reduce)')
/**
 * Start and end of the slide. The page begins near its end position, so that it is readable from the first frames on.
 */
const slideFrames = [
  { transform: 'translateX(30%)', opacity: 0.4 },
  { transform: 'none', opacity: 1 },
]

export async function slidePage(element: HTMLElement, inOrOut: 'in' | 'out', duration: number): Promise<void> {
  if (reducedMotion.matches) return
  const direction = inOrOut === 'in' ? 'normal' : 'reverse'
  await element.animate(slideFrames, { duration, direction, easing: 'ease-out' }).finished.catch(() => {})
}

const edge = 24

/**
 * Lets the shopper close the page by a swipe from its left edge. The page follows the finger. It closes if the finger
 * has moved by a third of the width, or quickly by 40 px.
 */
export function useEdgeSwipe(page: Page, root: Ref<HTMLElement | null>) {
  let swipe: { x: number; y: number; time: number; animation?: Animation; beneath?: Page } | undefined

  function beginSwipe({ touches, target }: TouchEvent) {
    const { clientX, clientY } = touches[0]
    const mayLeave = touches.length === 1 && page.isTop.value && router.pages.length > 1
    const isEdge = mayLeave && clientX - root.value!.getBoundingClientRect().left < edge
    swipe = isEdge ? { x: clientX, y: clientY, time: Date.now() } : undefined
    if (isEdge) followTouch(target!, { move: followSwipe, end: endSwipe, cancel: endSwipe })
  }
  function followSwipe({ touches }: TouchEvent) {
    if (!swipe) return
    const distance = touches[0].clientX - swipe.x
    if (!swipe.animation) {
      if (Math.abs(touches[0].clientY - swipe.y) > Math.max(10, distance)) return void (swipe = undefined)
      if (distance < 10 || page.isBlocked) return
      swipe.beneath = router.pages.at(-2)!
      if (swipe.beneath.stage.value === 'hidden') swipe.beneath.stage.value = 'covered'
      swipe.animation = root.value!.animate([{ transform: 'none' }, { transform: 'translateX(100%)' }], {
        duration: slideTime,
        fill: 'forwards',
      })
      swipe.animation.pause()
    }
    swipe.animation.currentTime = (Math.max(0, distance) / root.value!.clientWidth) * slideTime
  }
  async function endSwipe({ changedTouches }: TouchEvent) {
    const { animation, x, time, beneath } = swipe ?? {}
    swipe = undefined
    if (x === undefined) return
    const distance = changedTouches[0].clientX - x
    const isFar = distance > root.value!.clientWidth / 3 || (distance > 40 && Date.now() - time! < 250)
    if (!animation) {
      if (isFar && page.isBlocked) router.pressBack(0) // closes the popup that covers the page
      return
    }
    if (!isFar) animation.reverse()
    else animation.play()
    await animation.finished.catch(() => {})
    if (isFar) router.pressBack(0) // closes the page without another slide
    // The swipe was too short, or the page has refused to close. The page returns to its place.
    if (page.stage.value === 'top') {
      animation.cancel()
      if (beneath && livingPages.has(beneath) && beneath.stage.value === 'covered') beneath.stage.value = 'hidden'
    }
  }

  onTouchStart(root, beginSwipe)
}
