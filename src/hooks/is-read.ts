/** Somebody is there by ear or by keys: it mustn't go away. What a finger has tapped may. */
export function isRead(element: Element | null): boolean {
  const { activeElement, documentElement } = document
  if (!element?.contains(activeElement)) return false
  return 'reading' in documentElement.dataset || activeElement!.matches('.for-keys')
}
