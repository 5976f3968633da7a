/** Whatever can cover another: pages, what lies over them, the phone's own dialogs. */
const surfaces = '.page, .page__overlay > *, [role=dialog], dialog'

interface Touch {
  surface: Element | null
  x: number
  y: number
  time: number
}
interface Sight {
  /** The element of a layer. */
  layer?: { readonly value: Element | null }
  drawnAt: number
}

const read = ({ target, clientX, clientY, timeStamp }: MouseEvent): Touch => ({
  surface: target instanceof Element ? target.closest(surfaces) : null,
  x: clientX,
  y: clientY,
  time: timeStamp,
})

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
 * slides over what another finger was on its way to: there, no tap counts at first.
 */
function isLate({ surface, x, y, time }: Touch): boolean {
  if (surface && surface === newestLayer?.layer?.value && time - newestLayer.drawnAt < 350) return true
  if (!tap || tap.surface === surface || Math.hypot(x - tap.x, y - tap.y) > 30) return false
  return time - Math.max(tap.time, newest.drawnAt) < 250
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
