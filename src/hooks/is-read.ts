/**
 * Whether a screen reader or keyboard user is in the element, which then must neither disappear nor move on by itself.
 * The focus that a tap leaves there doesn't count.
 */
export function isRead(element: Element | null): boolean {
  const { activeElement, documentElement } = document
  if (!element?.contains(activeElement)) return false
  return 'reading' in documentElement.dataset || activeElement!.matches('.for-keys')
}
