import { showToast } from '@/kit/feedback'

let correctedAt = -Infinity
/** Shows a message about a number that the app has corrected, such as to the largest number allowed. */
export function showCorrection(title: string) {
  correctedAt = performance.now()
  showToast({ title })
}

/**
 * Whether a button may act on a tap. Buttons ignore taps in the first 600 ms after a number was corrected, or else the
 * tap that left the field would send a number that the shopper hasn't seen yet.
 */
export const mayActAfterCorrection = ({ timeStamp }: MouseEvent): boolean => timeStamp - correctedAt > 600

// Moves the focus from the field of a quantity or an amount to a tapped button, which an iPhone doesn't do. The field
// then corrects its number before the button acts.
document.addEventListener('mousedown', ({ target, defaultPrevented }) => {
  if (!defaultPrevented && document.activeElement?.matches('.numberbox__input, [inputmode=decimal]'))
    (target as Element).closest('button')?.focus({ preventScroll: true })
})
