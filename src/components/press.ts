import { controls } from '@/kit/pages/stray-taps'
import './press.css'

/** Returns the distance in px from a point to the visible edge of an element, or 0 for a point inside. */
function distanceTo(element: Element, x: number, y: number): number {
  const { left, right, top, bottom } = element.getBoundingClientRect()
  return Math.hypot(Math.max(left - x, 0, x - right), Math.max(top - y, 0, y - bottom))
}

/**
 * Returns the control that a tap is meant for.
 * The tappable area of a small button is larger than the button looks, so it may overlap other controls. The nearest
 * control gets the tap.
 */
function tappedControlOf({ target, clientX: x, clientY: y }: MouseEvent): Element | null {
  if (!(target instanceof HTMLButtonElement)) return target instanceof Element ? target.closest(controls) : null
  const { left, top, width, height } = target.getBoundingClientRect()
  let nearest: Element = target
  let least = distanceTo(target, x, y)
  if (least) {
    const beneath = document.elementsFromPoint(x, y)
    // The browser may have moved the tap to this button from the element under the finger, such as the text of a card
    // or checkbox. Returns that element.
    if (!beneath.includes(target)) return beneath[0]?.closest(`${controls}, .choice__content`) ?? target
    for (const element of beneath) {
      const away = distanceTo(element, x, y)
      const other = element.closest(controls)
      // Whether `other` is the card on which the button lies.
      const isBeneath = other && !distanceTo(other, left + width / 2, top + height / 2)
      if (other && !isBeneath && away < least) {
        nearest = other
        least = away
      }
      if (!away) break // a tap can't reach what lies below this element
    }
  }
  return nearest
}

let finger: PointerEvent | undefined
let pressed: Element | null | undefined

function removePressedLook() {
  pressed?.removeAttribute('data-pressed')
  pressed = null
}

const root = document.documentElement // `document` gets each event first, and stray-taps.ts stops unwanted taps there

/*
 * Sets `data-pressed` on an element with `data-press` in the frame in which a finger touches it. `:active` would come
 * too late, since a web view first waits to see whether the touch is a scroll. A tap that ends within the same frame
 * shows no pressed look, so that the page that it opens appears sooner. press.css defines the pressed look, and the
 * larger tappable area of small buttons.
 */
root.addEventListener(
  'pointerdown',
  (event) => {
    removePressedLook()
    finger = event
    const control = tappedControlOf(event)
    if (event.target instanceof HTMLButtonElement && control !== event.target) event.stopPropagation()
    pressed = control?.closest('[data-press]:not(:disabled, [aria-busy=true])')
    if (pressed) requestAnimationFrame(() => pressed?.setAttribute('data-pressed', ''))
  },
  { capture: true, passive: true },
)
for (const end of ['pointerup', 'pointercancel'])
  document.addEventListener(end, removePressedLook, { capture: true, passive: true })

root.addEventListener(
  'click',
  (event) => {
    const { target, detail } = event
    // Clicks by keyboard or screen reader have a `detail` of 0, and always mean this button.
    if (!detail || !(target instanceof HTMLButtonElement)) return
    // Prefers the touch to the click, which has the coordinates of the button's middle after a tap beside the button.
    const touch = finger?.target === target ? finger : event
    const { clientX, clientY } = touch
    const control = tappedControlOf(touch) as HTMLElement
    if (control === target) return
    event.stopPropagation()
    if (control.matches('input, textarea')) control.focus({ preventScroll: true })
    control.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, clientX, clientY }))
  },
  true,
)

/** Ignores taps on a busy button, also for the card around it. */
for (const type of ['click', 'keydown'])
  root.addEventListener(
    type,
    (event) => {
      const control = (event.target as Element).closest(controls)
      if (control?.matches('[aria-busy=true]')) event.stopImmediatePropagation()
    },
    true,
  )

/** Keeps the Enter key on a button from also reaching the elements around it, whose listeners would submit the form. */
root.addEventListener('keypress', (event) => event.target instanceof HTMLButtonElement && event.stopPropagation(), true)
