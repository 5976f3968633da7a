/**
 * Whether a screen reader or keyboard user has the focus in the element. As long as this is so, the element must not
 * disappear, and a carousel must not move on to its next slide. Focus that a tap has left there doesn't count.
 */
export function hasKeyboardOrReaderFocus(element: Element | null): boolean {
  const { activeElement, documentElement } = document
  if (!element?.contains(activeElement)) return false
  return 'reading' in documentElement.dataset || activeElement!.matches('.for-keys')
}
