/** Keeps what a shopper sees in its place when something above it has grown by so many px. */
export function scrollOn(element: HTMLElement, way: number): void {
  let scroller = element.parentElement
  while (scroller && !scroller.scrollTop) scroller = scroller.parentElement
  if (scroller) scroller.scrollTop += way
}
