import { onMounted, onScopeDispose, type Ref } from 'vue'
import { usePage } from '@/kit/pages'
import { useScreenPlace } from './use-screen-place'

interface PageParts {
  /** The place of the part that is read, among all of them. */
  current: Ref<number>
  /** From the top of the page down; what isn't there yet is nothing. */
  parts: () => readonly (Element | null | undefined)[]
  /** Where the bars over the page end, in px from the top of the screen: a tap leads a part up to here. */
  barsEnd: () => number
  /** Where a part counts as read, if that is further down. */
  readFrom?: number
}

/** For tabs that follow their page: marks the part that is read, and leads to another. */
export function useReadPart({ current, parts, barsEnd, readFrom = 0 }: PageParts) {
  const page = usePage()!
  const topOf = (part?: Element | null) => {
    const box = part?.getBoundingClientRect()
    return box?.width ? box.top : Infinity // not drawn, it has no place
  }
  const way = () => topOf(parts()[current.value]) - barsEnd()
  const scrollBy = (distance: number, duration?: number) =>
    page.scrollTo(page.scroller.value!.scrollTop + distance, duration)

  /**
   * How near the part that was led to has come to the bars, in px. It stays marked until the page moves away again:
   * others pass by on the way, and a short last one never gets up to the bars.
   */
  let closest: number | undefined

  async function jumpTo(index: number) {
    if (topOf(parts()[index]) === Infinity) return
    current.value = index
    closest = Infinity
    // A long way is cut short: what lies on it would flash by undrawn, and its height is known only once it is drawn.
    const skipped = Math.abs(way()) - window.innerHeight / 2
    if (skipped > 0) {
      scrollBy(Math.sign(way()) * skipped)
      await new Promise(requestAnimationFrame)
    }
    scrollBy(way(), 200)
  }

  /** Goods that turn out higher than thought push the part away, or end a smooth scroll before its time. */
  const growth = new ResizeObserver(() => closest !== undefined && scrollBy(way()))
  onMounted(() => {
    for (const content of page.scroller.value?.children ?? []) growth.observe(content)
  })
  onScopeDispose(() => growth.disconnect())

  useScreenPlace(page.scroller, () => {
    const tops = parts().map(topOf)
    const first = tops.findIndex((top) => top < Infinity)
    if (first < 0) return
    if (closest !== undefined) {
      const distance = Math.abs(way())
      closest = distance < closest + 24 ? Math.min(closest, distance) : undefined
      if (closest !== undefined) return
    }
    const line = Math.max(barsEnd() + 8, readFrom)
    current.value = Math.max(
      first,
      tops.findLastIndex((top) => top <= line),
    )
  })

  return { jumpTo }
}
