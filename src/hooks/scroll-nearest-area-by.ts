/**
 * Scrolls the area around `element`, such as the page, down by `distance` px. If `element` has grown by `distance`
 * above the screen, the visible content thereby stays in its place. Of several nested areas, the innermost one that
 * isn't at its top is scrolled.
 */
export function scrollNearestAreaBy(element: HTMLElement, distance: number): void {
  let scroller = element.parentElement
  while (scroller && !scroller.scrollTop) scroller = scroller.parentElement
  if (scroller) scroller.scrollTop += distance
}
