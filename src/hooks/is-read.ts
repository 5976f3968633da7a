/**
 * Whether the focus of a screen reader or keyboard is in the element. Such an element must neither disappear nor move
 * on by itself, as the slides of a carousel do. Focus that a tap has left there doesn't count.
 */
export function isRead(element: Element | null): boolean {
  const { activeElement, documentElement } = document
  if (!element?.contains(activeElement)) return false
  return 'reading' in documentElement.dataset || activeElement!.matches('.for-keys')
}
