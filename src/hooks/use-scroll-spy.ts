import { onMounted, onScopeDispose, type Ref } from 'vue'
import { usePage } from '@/kit/pages'
import { useScreenPosition } from './use-screen-position'

interface ScrollSpyOptions {
  /** Index of the part that the shopper is reading. */
  current: Ref<number>
  /** Elements of the parts, from top to bottom. A part that isn't rendered yet is `null` or `undefined`. */
  sections: () => readonly (Element | null | undefined)[]
  /**
   * Lower end of the bars that lie over the page, in px from the top of the screen. A tap on a tab scrolls the tab's
   * part up to this line.
   */
  barsEnd: () => number
  /**
   * Line on the screen, in px from its top. The last part that begins above this line counts as being read. The line is
   * never higher than the lower end of the bars, which is also the default.
   */
  readFrom?: number
}

/**
 * Connects tabs with the parts of a long page, such as the categories beside a list of goods. `current` follows the
 * shopper's scrolling, and `scrollToSection` scrolls to the part of a tapped tab.
 */
export function useScrollSpy({ current, sections, barsEnd, readFrom = 0 }: ScrollSpyOptions) {
  const page = usePage()!
  const topOf = (section?: Element | null) => {
    const box = section?.getBoundingClientRect()
    return box?.width ? box.top : Infinity
  }
  const distanceToCurrent = () => topOf(sections()[current.value]) - barsEnd()
  const scrollBy = (distance: number, duration?: number) =>
    page.scrollTo(page.scroller.value!.scrollTop + distance, duration)

  /**
   * Smallest distance in px so far between the bars and the part whose tab was tapped. While this is set, the tapped
   * tab stays marked, even while the page scrolls past other parts on its way, and even if the tapped part never
   * reaches the bars, such as a short last part.
   */
  let closest: number | undefined

  async function scrollToSection(index: number) {
    if (topOf(sections()[index]) === Infinity) return
    current.value = index
    closest = Infinity
    // Most of a long distance is skipped without an animation. The parts on the way would appear blank, and their
    // height is known only once they are rendered.
    const skipped = Math.abs(distanceToCurrent()) - window.innerHeight / 2
    if (skipped > 0) {
      scrollBy(Math.sign(distanceToCurrent()) * skipped)
      await new Promise(requestAnimationFrame)
    }
    scrollBy(distanceToCurrent(), 200)
  }

  /**
   * Scrolls to the chosen part again when the page's height changes. Goods that turn out higher than expected push the
   * part away or stop the smooth scrolling.
   */
  const growth = new ResizeObserver(() => closest !== undefined && scrollBy(distanceToCurrent()))
  onMounted(() => {
    for (const content of page.scroller.value?.children ?? []) growth.observe(content)
  })
  onScopeDispose(() => growth.disconnect())

  useScreenPosition(page.scroller, () => {
    const tops = sections().map(topOf)
    const first = tops.findIndex((top) => top < Infinity)
    if (first < 0) return
    if (closest !== undefined) {
      const distance = Math.abs(distanceToCurrent())
      closest = distance < closest + 24 ? Math.min(closest, distance) : undefined
      if (closest !== undefined) return
    }
    const line = Math.max(barsEnd() + 8, readFrom)
    current.value = Math.max(
      first,
      tops.findLastIndex((top) => top <= line),
    )
  })

  return { scrollToSection }
}
