// Ignores taps that were meant for something else. The second half of a double tap, or a second tap by an impatient
// shopper, would otherwise hit what the first tap has opened or uncovered. For example, a double tap on "删除" could also
// confirm the question that follows.
import { feedback } from '../feedback'

/** Selector for everything that can lie above something else: pages, popups over them and dialogs. */
const surfaces = '.page, .page__overlay > *, [role=dialog], dialog'

/** Selector for everything that reacts to taps. */
export const controls = 'a, button, input, select, textarea, label, [data-press]'

interface Touch {
  surface: Element | null
  control: Element | null
  /**
   * Text of the control without its digits, and whether it is pressed. If a tap turns "编辑" into "完成" or switches a
   * like on, a quick second tap isn't meant for the new button. Digits don't matter, since buttons that are tapped again
   * and again only change a number.
   */
  controlState?: string
  /** Whether the control was in a popup or dialog that has closed since. */
  isLayerClosed?: boolean
  x: number
  y: number
  time: number
}
/** Change of what the shopper sees, such as a page that has opened. */
interface ViewChange {
  /**
   * Element of the opened popup or dialog, if it blocks the page. Other layers, such as the keypad for a code, accept
   * quick taps.
   */
  layer?: { readonly value: Element | null }
  /** Time in ms at which the phone has drawn the change. `Infinity` until then. */
  drawnAt: number
  /** Whether the change came by itself, such as a form that closes once it is saved. */
  isUnexpected: boolean
}

const closestElement = (target: EventTarget | null, selector: string) =>
  target instanceof Element ? target.closest(selector) : null

function readTouch({ target, clientX, clientY, timeStamp }: MouseEvent): Touch {
  const control = closestElement(target, controls)
  const controlState = control
    ? control.textContent.replace(/\d/g, '') + control.getAttribute('aria-pressed')
    : undefined
  return { surface: closestElement(target, surfaces), control, controlState, x: clientX, y: clientY, time: timeStamp }
}

/** Latest tap that wasn't ignored. */
let tap: Touch | undefined
/** Time in ms at which the finger went down for that tap. */
let tapStart = 0
/**
 * Touches whose tap hasn't been reported yet. In a double tap, a busy phone may report the second touch before the
 * first tap.
 */
let presses: Touch[] = []
/** Latest change of what the shopper sees, such as a page that has opened or a popup that has closed. */
let newestChange: ViewChange = { drawnAt: 0, isUnexpected: false }
/** Latest opening of a popup or dialog that blocks the page. */
let newestLayer: ViewChange | undefined

/** Whether a finger has just gone down. A menu closes at that moment if the finger is beside it. */
let isTouchBeginning = false

/** Time in ms of the latest step back, by key, swipe, button or a tap on an enlarged picture. */
let backPressTime = 0
export const rememberBackPress = () => void (backPressTime = performance.now())

/**
 * Notes that the shopper sees something new: a page or layer has opened, or has closed and uncovered what lies beneath.
 */
export function rememberViewChange(layer?: ViewChange['layer'], isNewLayer = false): void {
  const isUnexpected =
    !isNewLayer && !isTouchBeginning && performance.now() - Math.max(tap?.time ?? 0, backPressTime) > 300
  const change: ViewChange = { layer, drawnAt: Infinity, isUnexpected }
  newestChange = change
  if (layer) newestLayer = change
  requestAnimationFrame(() => setTimeout(() => (change.drawnAt = performance.now())))
}

/** Notes that a popup or dialog has closed. */
export function rememberClosedLayer(layer: ViewChange['layer']): void {
  rememberViewChange()
  if (tap?.control && tap.surface === layer?.value) tap.isLayerClosed = true
}

/**
 * Whether a tap comes too soon to be meant for what it hits. Nobody can see something new and tap it within 250 ms.
 * - A popup or dialog that blocks the page ignores all taps for 350 ms after it was drawn, since it slides over buttons
 *   that the finger was about to tap.
 * - If a page has changed by itself, or a layer has closed by itself, all taps are ignored for 250 ms.
 * - On any other new page or layer, a tap at the place of the previous tap is ignored for 250 ms.
 * - If the previous tap was on a button of a popup or dialog that has closed since, a tap at its place is ignored if it
 *   begins within 450 ms of the previous one. Otherwise, a slow double tap on "确定" would press something beneath the
 *   dialog. The limit isn't longer, since shoppers who delete several rows in turn tap twice a second.
 * - On the same page or layer, a tap at the place of the previous tap is ignored for 350 ms if the tapped button has a
 *   new text or state, or if something else has replaced it. Quick typing on a keypad is accepted, since all keys are still
 *   there.
 * - A second tap on the same button is ignored for 350 ms after a message has appeared, unless the message is older than
 *   the first tap. The message is mostly the result of the first tap, and that of the second would replace it.
 */
function isTooSoon({ surface, control, controlState, x, y, time }: Touch): boolean {
  if (surface && surface === newestLayer?.layer?.value && time - newestLayer.drawnAt < 350) return true
  if (newestChange.isUnexpected && time - newestChange.drawnAt < 250) return true
  if (!tap || Math.hypot(x - tap.x, y - tap.y) > 30) return false
  if (tap.surface !== surface)
    return time - Math.max(tap.time, newestChange.drawnAt) < 250 || (!!tap.isLayerClosed && time - tapStart < 450)
  if (!tap.control || !control) return false
  const { shownAt = 0 } = feedback.toast ?? {}
  if (tap.control === control && shownAt >= tap.time && time - shownAt < 350) return true
  if (time - tap.time > 350) return false
  if (tap.control === control) return tap.controlState !== controlState
  return closestElement(document.elementFromPoint(tap.x, tap.y), controls) !== tap.control
}

function cancelEvent(event: Event) {
  event.stopImmediatePropagation()
  event.preventDefault()
}

function handlePress(event: MouseEvent) {
  const press = readTouch(event)
  presses.push(press)
  isTouchBeginning = true
  setTimeout(() => (isTouchBeginning = false))
  if (isTooSoon(press)) cancelEvent(event)
}

function handleTap(event: MouseEvent) {
  if (!event.detail) return // the tap comes from the keyboard or a screen reader
  const touch = readTouch(event)
  // A tap belongs to the latest touch before it. Some phones report that touch with a later time than the tap, so all
  // later touches are checked as well.
  const latest = presses.findLastIndex(({ time }) => time <= touch.time)
  const own = presses.slice(Math.max(0, latest))
  const matchesTap = ({ surface, time }: Touch) => surface === touch.surface && !isTooSoon({ ...touch, time })
  if (own.length && !own.some(matchesTap)) cancelEvent(event)
  else if (event.type === 'click') {
    tap = touch
    tapStart = own[0]?.time ?? touch.time
  }
  if (event.type === 'click') presses = presses.filter(({ time }) => time > touch.time)
}

/**
 * Called when the shopper types. Accepts the next tap, however soon it comes, since the shopper has already seen the
 * page. Ignores checkboxes, which also report `input` when they are tapped.
 */
function acceptNextTap({ target }: Event) {
  if ((target as Element).matches('[type=checkbox], [type=radio]')) return
  tap = newestLayer = undefined
  newestChange.isUnexpected = false
}

document.addEventListener('pointerdown', handlePress, true)
document.addEventListener('mousedown', handleTap, true)
document.addEventListener('click', handleTap, true)
document.addEventListener('input', acceptNextTap, true)
