// Keeps the focus in place for shoppers who use a screen reader or a keyboard. Browsers lose the focus when a page
// opens, when a popup closes, or when the focused button disappears. With this file, a new page starts at its title,
// the focus stays within an open popup, and shoppers who return to a page continue at the button that they used last.
import { watch } from 'vue'
import type { Layer, Page } from './page'
import { router, slideTime } from './router'

type MaybeElement = HTMLElement | undefined
const layerElementsOf = (layers: Iterable<Layer>) => Array.from(layers, ({ element }) => element?.value as MaybeElement)
const anyContains = (parts: MaybeElement[], element: Element | null) => parts.some((part) => part?.contains(element))

const topPage = () => router.pages.at(-1)

/**
 * Returns the elements that the shopper can reach: the page and the layers over it, such as popups. If a layer blocks
 * the page, only that layer and newer ones are returned.
 */
function reachableElements({ scroller, layers }: Page): MaybeElement[] {
  const blockingIndex = [...layers].findLastIndex(({ isModal }) => isModal)
  return blockingIndex < 0
    ? [scroller.value!, ...layerElementsOf(layers)]
    : layerElementsOf(layers).slice(blockingIndex)
}

const fields = 'input, textarea'
const controls = 'button, a, [tabindex="0"]'

interface UsedElement {
  element: HTMLElement
  /**
   * Position of the element in the document. It moves with the content around it, and remains when the element is
   * removed.
   */
  gap: Range
}
/**
 * Elements that the shopper has used on each page, the latest last. The focus alone isn't enough, since an iPhone
 * doesn't move it to a tapped button.
 */
const usedElements = new WeakMap<Page, UsedElement[]>()
function rememberUsedElement({ target, type }: Event) {
  const page = topPage()
  const button = (target as Element).closest<HTMLElement>(`${controls}, ${fields}`)
  const element = button ?? (type === 'click' ? (target as HTMLElement) : undefined) // a tap elsewhere ends the typing
  if (!page || !element?.parentNode) return
  const gap = document.createRange()
  gap.setStartBefore(element)
  const others = (usedElements.get(page) ?? []).filter((use) => use.element !== element)
  usedElements.set(page, [...others.slice(-9), { element, gap }]) // ten at most: each `Range` slows down the page
}

const isReachable = (parts: MaybeElement[], { element, gap }: UsedElement) =>
  anyContains(parts, element.isConnected ? element : (gap.startContainer as Element))

/**
 * Returns the control that has taken the place of a removed one, such as the next row's button after a row was deleted.
 * If the last row was deleted, returns the first control of the row before it, since the last control may be its delete
 * button. Returns a text field only in place of another text field, since it opens the keyboard.
 */
function replacementOf({ element, gap }: UsedElement, parts: MaybeElement[]) {
  const wanted = element.matches(fields) ? `${controls}, ${fields}` : controls
  for (let frame = gap.startContainer as Element | null; frame; frame = frame.parentElement) {
    const left = [...frame.querySelectorAll<HTMLElement>(wanted)].filter(
      (control) =>
        anyContains(parts, control) && control.getClientRects().length && !control.matches(':disabled, [inert] *'),
    )
    const last = left.at(-1)
    const before = last && [...frame.children].find((part) => part.contains(last))
    if (before)
      return (
        left.find((control) => gap.comparePoint(control, 0) > 0) ?? left.find((control) => before.contains(control))
      )
  }
}

/**
 * Cause of the current change of focus. `undefined` means the keyboard, or a screen reader that focuses what it reads.
 */
let focusCause: 'finger' | 'script' | undefined
function setFocus(element: MaybeElement) {
  focusCause = 'script'
  element?.focus({ preventScroll: true })
  focusCause = undefined
  return element === document.activeElement
}

/**
 * Moves the focus to the control that was used last and can still be reached. If there is none, moves it to the start
 * of the page or layer.
 */
function restoreFocus(page: Page, parts: MaybeElement[]) {
  const root = page.scroller.value!.parentElement!
  const uses = usedElements.get(page)?.filter((use) => isReachable(parts, use)) ?? []
  // A text field opens the keyboard, so it gets the focus back only if the shopper was typing in it just now.
  const typing = document.activeElement !== document.body && uses.at(-1)
  const isFound = uses.findLast((use) => {
    const element = use.element.isConnected ? use.element : replacementOf(use, parts)
    if (!element || (use !== typing && element.matches(fields))) return false
    // If the control is in the tab bar, focuses the tab of the current page instead of the tab that was tapped to leave
    // it.
    return setFocus(element.closest('nav')?.querySelector<HTMLElement>('[aria-current]') ?? element)
  })
  if (isFound) return
  root.tabIndex = -1
  setFocus(page.isBlocked ? parts[0] : root)
}

/** Page or blocking layer that was on top at the last check. */
let readingStart: MaybeElement

/** Hides everything beneath a blocking layer from screen readers, and moves the focus away from there. */
function confineFocusToTopLayer() {
  const page = topPage()
  const scroller = page?.scroller.value
  if (!page || !scroller) return
  // Forgets which controls were used in closed popups. If such a popup opens again, a screen reader starts at its
  // beginning.
  const open = [scroller, ...layerElementsOf(page.layers)]
  usedElements.set(page, usedElements.get(page)?.filter((use) => isReachable(open, use)) ?? [])
  const parts = reachableElements(page)
  const { activeElement } = document
  // Some screen readers read without moving the focus. So the focus only moves if the page or the blocking layer has
  // changed.
  const hasLeft = parts[0] !== readingStart || !activeElement?.contains(scroller)
  if (hasLeft && !anyContains(parts, activeElement)) restoreFocus(page, parts)
  readingStart = parts[0]
  for (const part of [scroller, ...page.overlay.value!.children] as HTMLElement[])
    part.ariaHidden = page.isBlocked && !parts.includes(part) ? 'true' : null
}

let lossTimer: ReturnType<typeof setTimeout> | undefined
/**
 * Moves the focus if the control that was used last has been removed. Waits a moment until something else has taken the
 * control's place. This can't rely on focus events, since WebKit sends none for a removed element.
 */
function handleRemovedElement() {
  const page = topPage()
  const uses = page && usedElements.get(page)
  const last = uses?.at(-1)
  if (lossTimer || !last || last.element.isConnected) return
  lossTimer = setTimeout(() => {
    lossTimer = undefined
    if (page !== topPage() || last !== uses!.at(-1) || document.activeElement !== document.body) return
    const parts = reachableElements(page!)
    const replacement = isReachable(parts, last) ? replacementOf(last, parts) : undefined
    const { top = 0, bottom = 0 } = replacement?.getBoundingClientRect() ?? {}
    // Moves the focus to the neighbour of the removed element only if the neighbour is on the screen. If it isn't, a
    // long list has removed a row far away from what the shopper is reading.
    if (bottom > 0 && top < innerHeight) setFocus(replacement)
    else uses!.pop()
  }, slideTime)
}

function handleFocus(event: FocusEvent) {
  const page = topPage()
  const target = event.target as Element
  // Text fields don't set `data-reading`, since a tap on their label focuses them, too.
  if (focusCause === 'finger') delete dataset.reading
  else if (!focusCause && target.matches(controls)) dataset.reading = ''
  const parts = page?.isBlocked && reachableElements(page)
  if (parts && target.closest('.page') && !anyContains(parts, target)) setFocus(parts[0])
  else rememberUsedElement(event)
}

/**
 * Closes the newest layer when Escape is pressed, as the phone's back key does, but never leaves the page. Ignores the
 * key while a Chinese word is being typed.
 */
function handleEscape(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.isComposing || event.keyCode === 229) return
  if ([...(topPage()?.layers ?? [])].findLast(({ close }) => close() !== false)) event.preventDefault()
}

/**
 * Attributes of the document:
 * - `data-reading` is set after a keyboard or screen reader has moved the focus.
 * - `data-keys` is set while the Tab or arrow keys are used. Styles show the focus only then, since WebKit would also
 *   show it after a tap if a script has moved the focus.
 */
const { dataset } = document.documentElement
const markKeyboardUse = ({ key }: KeyboardEvent) => /^(Tab|Arrow)/.test(key) && (dataset.keys = '')
const unmarkKeyboardUse = () => delete dataset.keys
/** Returns an event handler that remembers what moves the focus, until the current task ends. */
const rememberFocusCause = (cause: typeof focusCause) => () => {
  focusCause = cause
  setTimeout(() => (focusCause = undefined))
}

/** Starts to follow the focus on all pages. */
export function keepFocusInPlace() {
  document.addEventListener('click', rememberUsedElement, true)
  document.addEventListener('focusin', handleFocus, true)
  document.addEventListener('keydown', handleEscape)
  document.addEventListener('keydown', markKeyboardUse, true)
  document.addEventListener('pointerdown', unmarkKeyboardUse, true)
  document.addEventListener('mousedown', rememberFocusCause('finger'), true)
  window.addEventListener('focus', rememberFocusCause('script')) // the browser restores the focus
  new MutationObserver(handleRemovedElement).observe(document.body, { childList: true, subtree: true })
  const clearFocus = () => {
    readingStart = undefined
    ;(document.activeElement as HTMLElement).blur()
  }
  watch(topPage, clearFocus, { flush: 'sync' })
  watch(
    () => [topPage(), ...layerElementsOf(topPage()?.layers ?? [])],
    // If a popup has opened or closed, waits for the end of the task, when the popup is rendered. If another page is on
    // top, waits longer: the new page may still have to load, and may then focus something itself.
    ([page], before) =>
      void (page === before?.[0]
        ? queueMicrotask(confineFocusToTopLayer)
        : setTimeout(confineFocusToTopLayer, 2 * slideTime)),
    { immediate: true, flush: 'post' },
  )
}
