/** Whatever can cover another: pages, what lies over them, the phone's own dialogs. */
const surfaces = '.page, .page__overlay > *, [role=dialog], dialog'

/** What a finger can mean. */
export const controls = 'a, button, input, select, textarea, label, [data-press]'

interface Touch {
  surface: Element | null
  control: Element | null
  /** "编辑" may say "完成" after a tap. Where one taps again and again, only numbers change. */
  words?: string
  x: number
  y: number
  time: number
}
interface Sight {
  /** The element of a layer. */
  layer?: { readonly value: Element | null }
  drawnAt: number
}

const around = (target: EventTarget | null, what: string) => (target instanceof Element ? target.closest(what) : null)

function read({ target, clientX, clientY, timeStamp }: MouseEvent): Touch {
  const control = around(target, controls)
  const words = control?.textContent.replace(/\d/g, '')
  return { surface: around(target, surfaces), control, words, x: clientX, y: clientY, time: timeStamp }
}

/** The latest tap that counted. */
let tap: Touch | undefined
/** Where fingers came down. On a busy phone the second one is told of before the tap of the first. */
let presses: Touch[] = []
/** What has come last, and which layer. */
let newest: Sight = { drawnAt: 0 }
let newestLayer: Sight | undefined

/** Another page or layer shows, or what lay beneath one. */
export function noteNewSight(layer?: Sight['layer']): void {
  const sight: Sight = { layer, drawnAt: Infinity }
  newest = sight
  if (layer) newestLayer = sight
  requestAnimationFrame(() => setTimeout(() => (sight.drawnAt = performance.now())))
}

/**
 * Nobody sees and hits something within 250 ms: a finger that stays where it was means what had been there. A layer
 * slides over what another finger was on its way to: there, no tap counts at first. Within a page or layer, too, a tap may
 * put something new in its place; a quick thumb that types hits the neighbour of what still lies there.
 */
function isLate({ surface, control, words, x, y, time }: Touch): boolean {
  if (surface && surface === newestLayer?.layer?.value && time - newestLayer.drawnAt < 350) return true
  if (!tap || Math.hypot(x - tap.x, y - tap.y) > 30) return false
  if (tap.surface !== surface) return time - Math.max(tap.time, newest.drawnAt) < 250
  if (!tap.control || !control || time - tap.time > 350) return false
  if (tap.control === control) return tap.words !== words
  return around(document.elementFromPoint(tap.x, tap.y), controls) !== tap.control
}

function stop(event: Event) {
  event.stopImmediatePropagation()
  event.preventDefault()
}

function judgePress(event: MouseEvent) {
  const press = read(event)
  presses.push(press)
  if (isLate(press)) stop(event)
}

function judgeTap(event: MouseEvent) {
  if (!event.detail) return // keys and screen readers tap without a finger
  const touch = read(event)
  // The latest press before the tap is its own, but some phones stamp it after its tap.
  const latest = presses.findLastIndex(({ time }) => time <= touch.time)
  const own = presses.slice(Math.max(0, latest))
  const isMeant = ({ surface, time }: Touch) => surface === touch.surface && !isLate({ ...touch, time })
  if (own.length && !own.some(isMeant)) stop(event)
  else if (event.type === 'click') tap = touch
  if (event.type === 'click') presses = presses.filter(({ time }) => time > touch.time)
}

/** Who has typed on a page has arrived there, however soon the next tap comes. */
function noteTyping({ target }: Event) {
  if (!(target as Element).matches('[type=checkbox], [type=radio]')) tap = newestLayer = undefined
}

/*
 * The second tap of a double tap, and that of somebody who got impatient, would else count on what the first one has
 * opened or uncovered.
 */
document.addEventListener('pointerdown', judgePress, true)
document.addEventListener('mousedown', judgeTap, true)
document.addEventListener('click', judgeTap, true)
document.addEventListener('input', noteTyping, true)
