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

/** What was used on each page, the latest last. An iPhone gives a tapped button no focus. */
const used = new WeakMap<Page, HTMLElement[]>()
function noteUse({ target, type }: Event) {
  const page = topPage()
  const button = (target as Element).closest<HTMLElement>('button, a, input, textarea, [tabindex="0"]')
  const place = button ?? (type === 'click' && (target as HTMLElement)) // a tap beside a field leaves it, too
  if (page && place) used.set(page, [...(used.get(page) ?? []).filter((other) => other !== place), place])
}

function takeFocus(element: Part) {
  element?.focus({ preventScroll: true })
  return element === document.activeElement
}

/** To what was used last and is still there, else to where reading begins. */
function moveFocus(page: Page, parts: Part[]) {
  const root = page.scroller.value!.parentElement!
  const places = used.get(page)?.filter((place) => contain(parts, place)) ?? []
  // A field brings the keyboard with it, which is wanted back only where it was open.
  const typing = document.activeElement !== document.body && places.at(-1)
  const isFound = places.findLast((place) => {
    if (place !== typing && place.matches('input, textarea')) return false
    // Who comes back by the tab bar is on its page now, not on the one that had led away.
    return takeFocus(place.closest('nav')?.querySelector<HTMLElement>('[aria-current]') ?? place)
  })
  if (isFound) return
  Object.assign(root, { tabIndex: -1, ariaLabel: page.record.title })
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
  used.set(page, used.get(page)?.filter((place) => contain(open, place)) ?? [])
  const parts = partsInReach(page)
  const { activeElement } = document
  // Some readers don't tell where they are: nothing moves them while the page stays as it is.
  const hasLeft = parts[0] !== start || !activeElement?.contains(scroller)
  if (hasLeft && !contain(parts, activeElement)) moveFocus(page, parts)
  start = parts[0]
  for (const part of [scroller, ...page.overlay.value!.children] as HTMLElement[])
    part.ariaHidden = page.isStill && !parts.includes(part) ? 'true' : null
}

function heedFocus(event: FocusEvent) {
  const page = topPage()
  const target = event.target as Element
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

/** Who uses the app by ear or by keyboard starts a new page at its title, and goes on where they left what they return to. */
export function keepReadingPlace() {
  document.addEventListener('click', noteUse, true)
  document.addEventListener('focusin', heedFocus)
  document.addEventListener('keydown', heedEscape)
  document.addEventListener('keydown', heedKeys, true)
  document.addEventListener('pointerdown', heedFinger, true)
  const leave = () => {
    start = undefined
    ;(document.activeElement as HTMLElement).blur()
  }
  watch(topPage, leave, { flush: 'sync' })
  watch(
    () => [topPage(), ...elementsOf(topPage()?.layers ?? [])],
    // What a new page wants to focus comes first, and on a slow network it is still to come.
    ([page], before) => void (page === before?.[0] ? settle() : setTimeout(settle, 2 * slideTime)),
    { immediate: true, flush: 'post' },
  )
}
