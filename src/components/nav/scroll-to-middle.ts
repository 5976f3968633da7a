/** Scrolls a row or column until the child is in its middle. */
export function scrollToMiddle(strip: HTMLElement, child: HTMLElement, behavior: ScrollBehavior): void {
  strip.scrollTo({
    left: child.offsetLeft + (child.offsetWidth - strip.clientWidth) / 2,
    top: child.offsetTop + (child.offsetHeight - strip.clientHeight) / 2,
    behavior,
  })
}
