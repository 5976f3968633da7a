/**
 * Scrolls down the area around `element`, such as the page, by `distance` px. This keeps the visible content in its
 * place after `element` has grown by that much above the screen.
 */
export function scrollNearestAreaBy(element: HTMLElement, distance: number): void {
  let scroller = element.parentElement
  while (scroller && !scroller.scrollTop) scroller = scroller.parentElement
  if (scroller) scroller.scrollTop += distance
}
