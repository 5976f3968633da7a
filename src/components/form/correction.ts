import { showToast } from '@/kit/feedback'

let correctedAt = -Infinity
/** What has become of a number that couldn't stay as it was typed, when its field is left. */
export function tellCorrection(title: string) {
  correctedAt = performance.now()
  showToast({ title })
}

/**
 * Whether a button may act on a tap. That by which a corrected number's field was left would send what nobody has read, and
 * so would the second half of a double tap.
 */
export const isSeen = ({ timeStamp }: MouseEvent): boolean => timeStamp - correctedAt > 600

// An iPhone leaves the focus in the field when a button is tapped.
document.addEventListener('mousedown', ({ target, defaultPrevented }) => {
  if (!defaultPrevented && document.activeElement?.matches('.numberbox__input, [inputmode=decimal]'))
    (target as Element).closest('button')?.focus({ preventScroll: true })
})
