// While a button sends a form, nothing else in that form can be changed, so that what the shopper sees is what is sent.
import type { Directive } from 'vue'
import { router } from '@/kit/pages'

/** Selectors of everything that counts as a form: the content of a page, and the box of a popup or dialog. */
const forms = '.container__content, .overlay__container'
/** Parts whose busy buttons lock nothing: rows, cards, and parts marked as usable, such as a field for comments. */
const exceptions = 'article, li, [role=listitem], [data-stays-usable]'

/** Busy buttons, each with its form. */
const busyButtons = new Map<Element, Element>()

interface Lock {
  /** Locked elements: everything in the form except its busy buttons. */
  parts: HTMLElement[]
  /** Element that had the focus before, such as a text field. */
  focused: HTMLElement
}
const locks = new Map<Element, Lock>()

/** Whether a button of the form is busy. A popup or dialog then has to stay open. */
export const isBeingSent = (form: Element | null): boolean => locks.has(form!)

/**
 * Returns the largest elements within `parent` that can be locked as a whole: they contain none of the `kept` elements,
 * and aren't `inert` yet.
 */
const partsWithout = (kept: Element[], parent: Element): HTMLElement[] =>
  ([...parent.children] as HTMLElement[]).flatMap((part) => {
    if (part.inert || kept.includes(part)) return []
    return kept.some((one) => part.contains(one)) ? partsWithout(kept, part) : part
  })

function setBusy(button: HTMLElement, isBusy = false) {
  const form = busyButtons.get(button) ?? button.closest(`${forms}, ${exceptions}`)
  if (isBusy === busyButtons.has(button) || !form?.matches(forms)) return
  if (isBusy) busyButtons.set(button, form)
  else busyButtons.delete(button)
  const { parts, focused } = locks.get(form) ?? { parts: [], focused: document.activeElement as HTMLElement }
  for (const part of parts) part.inert = false
  if ([...busyButtons.values()].includes(form)) {
    // A title bar stays usable: the shopper can always leave the page.
    const kept = [...busyButtons.keys(), ...form.querySelectorAll('.navbar')]
    const lock = { parts: partsWithout(kept, form), focused }
    for (const part of lock.parts) part.inert = true
    locks.set(form, lock)
    return
  }
  locks.delete(form)
  const isOnTop = router.pages.at(-1)?.scroller.value?.parentElement?.contains(focused)
  // Gives the focus back to the element that had it before the form was locked, unless the shopper has focused
  // something else since.
  if (isOnTop && document.activeElement?.contains(focused)) focused.focus({ preventScroll: true })
}

/** Tells the form of a button whether the button is busy: `<button v-busy="loading">`. */
export const vBusy: Directive<HTMLElement, boolean | undefined> = {
  mounted: (button, { value }) => setBusy(button, value),
  updated: (button, { value }) => setBusy(button, value),
  beforeUnmount: (button) => setBusy(button),
}
