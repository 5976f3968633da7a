/**
 * Scrolls by `distance` px the nearest area around `element` that is scrolled down, such as the page. If `element` has
 * grown by that much above the screen, the visible content then stays in its place.
 */
export function scrollNearestAreaBy(element: HTMLElement, distance: number): void {
  let scroller = element.parentElement
  while (scroller && !scroller.scrollTop) scroller = scroller.parentElement
  if (scroller) scroller.scrollTop += distance
}
