import { nextTick, watchEffect, type Ref } from 'vue'

type Field = HTMLInputElement | HTMLTextAreaElement

const fieldInUse = () => document.querySelector<Field>('input:focus, textarea:focus')

/** For a button that goes by what was typed: on an iPhone the field keeps the focus when the button is tapped. */
export const leaveField = () => fieldInUse()?.blur()

// The keyboard covers half the page: the field that it opened for stays in sight.
const view = window.visualViewport
view?.addEventListener('resize', () => {
  const field = fieldInUse()
  if (!field || view.scale > 1.01) return // enlarged with two fingers, to look at something else
  field.scrollIntoView({ block: 'nearest' })
  const { x, y, width, height } = field.getBoundingClientRect()
  const isCovered = document.elementFromPoint(x + width / 2, y + height / 2) !== field
  if (isCovered) field.scrollIntoView({ block: 'center' }) // by the bars at the page's foot
})

/** Never leaves half an emoji at the end: no request could carry it. */
export const cutText = (text: string, length: number | string): string =>
  text.slice(0, Number(length) || undefined).replace(/[\uD800-\uDBFF]$/, '')

/** Opens the keyboard as soon as the page wants it, and the field shows: a sheet that opens again shows it last. */
export const useFocus = (field: Ref<HTMLElement | null>, isWanted: () => boolean) =>
  watchEffect(() => isWanted() && void nextTick(() => field.value?.focus({ preventScroll: true })), { flush: 'post' })

/**
 * Handles `input` and `compositionend` of a native field, so that the field and the bound text stay the same,
 * also when cleaning or the page takes back what was typed.
 */
export function useTextField(
  model: Ref<string | number | undefined>,
  clean: (text: string) => string,
  changed?: (text: string, event: Event) => void,
) {
  return async (event: Event) => {
    const field = event.target as Field
    const text = clean(field.value)
    if (text !== field.value) {
      // Writing now would break off the word that an input method is building.
      if ((event as InputEvent).isComposing) return
      const caret = clean(field.value.slice(0, field.selectionStart ?? undefined)).length
      field.value = text
      field.setSelectionRange(caret, caret)
    }
    model.value = text
    changed?.(text, event)
    await nextTick()
    const bound = String(model.value ?? '')
    if (field.value !== bound) field.value = bound
  }
}
