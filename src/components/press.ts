import { controls } from '@/kit/pages/late-taps'
import './press.css'

/** In px, how far a finger came down from what an element shows. */
function distance(element: Element, x: number, y: number): number {
  const { left, right, top, bottom } = element.getBoundingClientRect()
  return Math.hypot(Math.max(left - x, 0, x - right), Math.max(top - y, 0, y - bottom))
}

/**
 * What a finger means. Small buttons take more room than they show: where that of several overlaps, or reaches over
 * something else, the nearest is meant. So each ends in the middle between two.
 */
function aimOf({ target, clientX: x, clientY: y }: MouseEvent): Element | null {
  if (!(target instanceof HTMLButtonElement)) return target instanceof Element ? target.closest(controls) : null
  const { left, top, width, height } = target.getBoundingClientRect()
  let nearest: Element = target
  let least = distance(target, x, y)
  if (least) {
    const beneath = document.elementsFromPoint(x, y)
    if (beneath[0]?.matches('.choice__content')) return beneath[0] // a tick's words, which the browser took for the link below
    for (const element of beneath) {
      const away = distance(element, x, y)
      const other = element.closest(controls)
      const isBeneath = other && !distance(other, left + width / 2, top + height / 2) // the card that the button lies on
      if (other && !isBeneath && away < least) {
        nearest = other
        least = away
      }
      if (!away) break // nothing shows through it
    }
  }
  return nearest
}

let finger: PointerEvent | undefined
let pressed: Element | null | undefined

function release() {
  pressed?.removeAttribute('data-pressed')
  pressed = null
}

const root = document.documentElement // hears only what the document has let through

/*
 * Whatever carries `data-press` gets `data-pressed` in the frame in which a finger touches it, and loses it when the
 * finger lifts or scrolls. `:active` comes too late for that: a web view first waits whether the touch is a scroll.
 * A tap that is over within one frame draws nothing: what it opens comes sooner.
 * press.css gives the look, and small buttons more room for the finger.
 */
root.addEventListener(
  'pointerdown',
  (event) => {
    release()
    finger = event
    const aim = aimOf(event)
    if (event.target instanceof HTMLButtonElement && aim !== event.target) event.stopPropagation()
    pressed = aim?.closest('[data-press]:not(:disabled)')
    if (pressed) requestAnimationFrame(() => pressed?.setAttribute('data-pressed', ''))
  },
  { capture: true, passive: true },
)
for (const end of ['pointerup', 'pointercancel'])
  document.addEventListener(end, release, { capture: true, passive: true })

root.addEventListener(
  'click',
  (event) => {
    const { target, detail } = event
    if (!detail || !(target instanceof HTMLButtonElement)) return // keys and screen readers mean what they say
    const touch = finger?.target === target ? finger : event // a tap beside a button is told as one in its middle
    const { clientX, clientY } = touch
    const aim = aimOf(touch) as HTMLElement
    if (aim === target) return
    event.stopPropagation()
    if (aim.matches('input, textarea')) aim.focus({ preventScroll: true })
    aim.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, clientX, clientY }))
  },
  true,
)

/** On a button, Enter is a tap. The form around it would take it for its own. */
root.addEventListener('keypress', (event) => event.target instanceof HTMLButtonElement && event.stopPropagation(), true)
