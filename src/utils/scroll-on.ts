/** Something above has grown by so many px, which may be less than 0: what the shopper looks at stays in its place. */
export function scrollOn(element: Element | null | undefined, way: number): void {
  while (element && !element.scrollTop) element = element.parentElement
  if (element && way) element.scrollTop += way
}
