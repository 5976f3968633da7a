import { nextTick, watchEffect, type Ref } from 'vue'

type Field = HTMLInputElement | HTMLTextAreaElement

const findFocusedField = () => document.querySelector<Field>('input:focus, textarea:focus')

/**
 * Ends the editing of a field, so that a button can use its final text. On an iPhone, a tap on a button leaves the
 * focus in the field.
 */
export const blurFocusedField = () => findFocusedField()?.blur()

// Keeps the field in use visible when the keyboard opens, which covers half the page.
const view = window.visualViewport
view?.addEventListener('resize', () => {
  const field = findFocusedField()
  if (!field || view.scale > 1.01) return // the shopper has zoomed in with two fingers, perhaps to read something else
  field.scrollIntoView({ block: 'nearest' })
  const { x, y, width, height } = field.getBoundingClientRect()
  const isCovered = document.elementFromPoint(x + width / 2, y + height / 2) !== field
  if (isCovered) field.scrollIntoView({ block: 'center' }) // a bar at the bottom of the page covers the field
})

/**
 * Cuts a text to a length. If this cuts an emoji in half, the rest of the emoji is removed, too, since requests can't
 * send half a character.
 */
export const cutText = (text: string, length: number | string): string =>
  text.slice(0, Number(length) || undefined).replace(/[\uD800-\uDBFF]$/, '')

/**
 * Focuses a field, which opens the keyboard, as soon as `needsFocus` returns true and the field exists. `nextTick` is
 * needed for a popup that opens again, since it shows its content late.
 */
export const useAutoFocus = (field: Ref<HTMLElement | null>, needsFocus: () => boolean) =>
  watchEffect(() => needsFocus() && void nextTick(() => field.value?.focus({ preventScroll: true })), { flush: 'post' })

/**
 * Returns a handler for the events `input` and `compositionend` of a native field. It keeps the field equal to the
 * bound text, even if `clean` or the page rejects a part of what was typed.
 */
export function useInputHandler(
  model: Ref<string | number | undefined>,
  clean: (text: string) => string,
  onChange?: (text: string, event: Event) => void,
) {
  return async (event: Event) => {
    const field = event.target as Field
    const text = clean(field.value)
    if (text !== field.value) {
      // Waits while an input method is in use, such as for Chinese, since a change would interrupt it in the middle of
      // a word.
      if ((event as InputEvent).isComposing) return
      const caret = clean(field.value.slice(0, field.selectionStart ?? undefined)).length
      field.value = text
      field.setSelectionRange(caret, caret)
    }
    model.value = text
    onChange?.(text, event)
    await nextTick()
    const bound = String(model.value ?? '')
    if (field.value !== bound) field.value = bound
  }
}
