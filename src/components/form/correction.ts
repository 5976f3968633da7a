import { showToast } from '@/kit/feedback'

let correctedAt = -Infinity
/**
 * Shows a message when a typed number had to be corrected as its field was left, such as to the largest number allowed.
 */
export function tellCorrection(title: string) {
  correctedAt = performance.now()
  showToast({ title })
}

/**
 * Whether a button may act on a tap.
 * Within 600 ms after a number was corrected, it may not: the tap that left the field, or its repetition, would send a
 * number that the shopper hasn't seen yet.
 */
export const isSeen = ({ timeStamp }: MouseEvent): boolean => timeStamp - correctedAt > 600

// Moves the focus to a tapped button, since an iPhone leaves it in the field. The field then corrects its number before
// the button acts.
document.addEventListener('mousedown', ({ target, defaultPrevented }) => {
  if (!defaultPrevented && document.activeElement?.matches('.numberbox__input, [inputmode=decimal]'))
    (target as Element).closest('button')?.focus({ preventScroll: true })
})
