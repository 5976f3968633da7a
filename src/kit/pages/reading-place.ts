import { watch } from 'vue'
import type { Layer, Page } from './page'
import { router, slideTime } from './router'

type Part = HTMLElement | undefined
const elementsOf = (layers: Iterable<Layer>) => Array.from(layers, ({ element }) => element?.value as Part)
const contain = (parts: Part[], element: Element | null) => parts.some((part) => part?.contains(element))

const topPage = () => router.pages.at(-1)

/** The page with all that lies on it or, while a layer holds it still, that one and what has come since. */
function partsInReach({ scroller, layers }: Page): Part[] {
  const holder = [...layers].findLastIndex(({ isModal }) => isModal)
  return holder < 0 ? [scroller.value!, ...elementsOf(layers)] : elementsOf(layers).slice(holder)
}

const fields = 'input, textarea'
const controls = 'button, a, [tabindex="0"]'

interface Use {
  place: HTMLElement
  /** Moves with what stands around the place, and stays when that goes. */
  gap: Range
}
/** What was used on each page, the latest last. An iPhone gives a tapped button no focus. */
const used = new WeakMap<Page, Use[]>()
function noteUse({ target, type }: Event) {
  const page = topPage()
  const button = (target as Element).closest<HTMLElement>(`${controls}, ${fields}`)
  const place = button ?? (type === 'click' ? (target as HTMLElement) : undefined) // a tap beside a field leaves it, too
  if (!page || !place?.parentNode) return
  const gap = document.createRange()
  gap.setStartBefore(place)
  const others = (used.get(page) ?? []).filter((use) => use.place !== place)
  used.set(page, [...others.slice(-9), { place, gap }]) // each range is work for whatever changes the page
}

const isHere = (parts: Part[], { place, gap }: Use) =>
  contain(parts, place.isConnected ? place : (gap.startContainer as Element))

/**
 * What stands where something was used or, where that was the last, the beginning of what is before it: at its end another
 * press might delete that, too. No field, unless it was one: the keyboard would open.
 */
function heirOf({ place, gap }: Use, parts: Part[]) {
  const wanted = place.matches(fields) ? `${controls}, ${fields}` : controls
  for (let frame = gap.startContainer as Element | null; frame; frame = frame.parentElement) {
    const left = [...frame.querySelectorAll<HTMLElement>(wanted)].filter(
      (control) =>
        contain(parts, control) && control.getClientRects().length && !control.matches(':disabled, [inert] *'),
    )
    const last = left.at(-1)
    const before = last && [...frame.children].find((part) => part.contains(last))
    if (before)
      return (
        left.find((control) => gap.comparePoint(control, 0) > 0) ?? left.find((control) => before.contains(control))
      )
  }
}

/** Who is moving the focus; else keys do, or a reader that focuses what it reads. */
let mover: 'finger' | 'script' | undefined
function takeFocus(element: Part) {
  mover = 'script'
  element?.focus({ preventScroll: true })
  mover = undefined
  return element === document.activeElement
}

/** To what was used last and is still there, else to where reading begins. */
function moveFocus(page: Page, parts: Part[]) {
  const root = page.scroller.value!.parentElement!
  const uses = used.get(page)?.filter((use) => isHere(parts, use)) ?? []
  // A field brings the keyboard with it, which is wanted back only where it was open.
  const typing = document.activeElement !== document.body && uses.at(-1)
  const isFound = uses.findLast((use) => {
    const place = use.place.isConnected ? use.place : heirOf(use, parts)
    if (!place || (use !== typing && place.matches(fields))) return false
    // Who comes back by the tab bar is on its page now, not on the one that had led away.
    return takeFocus(place.closest('nav')?.querySelector<HTMLElement>('[aria-current]') ?? place)
  })
  if (isFound) return
  root.tabIndex = -1
  takeFocus(page.isStill ? parts[0] : root)
}

/** Where reading began the last time. */
let start: Part

/** What lies beneath a layer isn't read, and whoever was there goes on elsewhere. */
function settle() {
  const page = topPage()
  const scroller = page?.scroller.value
  if (!page || !scroller) return
  // A layer that opens again begins anew.
  const open = [scroller, ...elementsOf(page.layers)]
  used.set(page, used.get(page)?.filter((use) => isHere(open, use)) ?? [])
  const parts = partsInReach(page)
  const { activeElement } = document
  // Some readers don't tell where they are: nothing moves them while the page stays as it is.
  const hasLeft = parts[0] !== start || !activeElement?.contains(scroller)
  if (hasLeft && !contain(parts, activeElement)) moveFocus(page, parts)
  start = parts[0]
  for (const part of [scroller, ...page.overlay.value!.children] as HTMLElement[])
    part.ariaHidden = page.isStill && !parts.includes(part) ? 'true' : null
}

let loss: ReturnType<typeof setTimeout> | undefined
/** Goes on where the thing that was used last has gone, once its place is taken. WebKit doesn't tell of a lost focus. */
function heedLoss() {
  const page = topPage()
  const uses = page && used.get(page)
  const last = uses?.at(-1)
  if (loss || !last || last.place.isConnected) return
  loss = setTimeout(() => {
    loss = undefined
    if (page !== topPage() || last !== uses!.at(-1) || document.activeElement !== document.body) return
    const parts = partsInReach(page!)
    const heir = isHere(parts, last) ? heirOf(last, parts) : undefined
    const { top = 0, bottom = 0 } = heir?.getBoundingClientRect() ?? {}
    // Out of sight a long list has only put its rows away, and the reader is elsewhere.
    if (bottom > 0 && top < innerHeight) takeFocus(heir)
    else uses!.pop()
  }, slideTime)
}

function heedFocus(event: FocusEvent) {
  const page = topPage()
  const target = event.target as Element
  if (mover === 'finger') delete dataset.reading
  else if (!mover && target.matches(controls)) dataset.reading = '' // fields and layers are focused by others, too
  const parts = page?.isStill && partsInReach(page)
  if (parts && target.closest('.page') && !contain(parts, target)) takeFocus(parts[0])
  else noteUse(event)
}

/** Closes what lies on top, as the phone's back key does, but leaves no page. */
function heedEscape(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.isComposing || event.keyCode === 229) return
  if ([...(topPage()?.layers ?? [])].findLast(({ close }) => close() !== false)) event.preventDefault()
}

/** WebKit marks a focus that a script has moved for fingers, too: only these keys let it be seen. */
const { dataset } = document.documentElement
const heedKeys = ({ key }: KeyboardEvent) => /^(Tab|Arrow)/.test(key) && (dataset.keys = '')
const heedFinger = () => delete dataset.keys
/** What is focused at once is their doing. */
const heedMover = (who: typeof mover) => () => {
  mover = who
  setTimeout(() => (mover = undefined))
}

/** Who uses the app by ear or by keyboard starts a new page at its title, and goes on where they left what they return to. */
export function keepReadingPlace() {
  document.addEventListener('click', noteUse, true)
  document.addEventListener('focusin', heedFocus, true)
  document.addEventListener('keydown', heedEscape)
  document.addEventListener('keydown', heedKeys, true)
  document.addEventListener('pointerdown', heedFinger, true)
  document.addEventListener('mousedown', heedMover('finger'), true)
  window.addEventListener('focus', heedMover('script')) // the app is in front again, and what had the focus gets it back
  new MutationObserver(heedLoss).observe(document.body, { childList: true, subtree: true })
  const leave = () => {
    start = undefined
    ;(document.activeElement as HTMLElement).blur()
  }
  watch(topPage, leave, { flush: 'sync' })
  watch(
    () => [topPage(), ...elementsOf(topPage()?.layers ?? [])],
    // A layer that opens again is drawn at the end of this task. What a new page wants to focus comes first, too, and on a
    // slow network it is still to come.
    ([page], before) => void (page === before?.[0] ? queueMicrotask(settle) : setTimeout(settle, 2 * slideTime)),
    { immediate: true, flush: 'post' },
  )
}
