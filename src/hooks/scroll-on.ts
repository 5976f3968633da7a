/** Scrolls by `way` px, so that the content on the screen stays in its place after `element` has grown above it. */
export function scrollOn(element: HTMLElement, way: number): void {
  let scroller = element.parentElement
  while (scroller && !scroller.scrollTop) scroller = scroller.parentElement
  if (scroller) scroller.scrollTop += way
}
