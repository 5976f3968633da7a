import { type Ref } from 'vue'
import { onPageScroll, usePage } from '@/kit/pages'

/** How long the page takes to get to the group whose tab was tapped. Meanwhile it passes others. */
const journey = 500

/**
 * The tab of the group that the shopper reads: the first one that ends below the bar of tabs. In `root` each group
 * names its tab by `data-tab`.
 */
export function useGroupTab(root: Ref<HTMLElement | null>, bar: Ref<HTMLElement | null>, index: Ref<number>) {
  const page = usePage()
  const groups = () => Array.from(root.value?.querySelectorAll<HTMLElement>('[data-tab]') ?? [])
  let arrival = 0

  onPageScroll(() => {
    if (performance.now() < arrival) return
    const edge = bar.value?.getBoundingClientRect().bottom ?? 0
    const group = groups().find((group) => group.getBoundingClientRect().bottom > edge + 1)
    if (group) index.value = Number(group.dataset.tab)
  })

  return {
    /** `top` is where the bar stands while the page scrolls, in px. */
    scrollToGroup(tab: number, top: number) {
      arrival = performance.now() + journey
      const group = groups().find(({ dataset }) => Number(dataset.tab) === tab)
      const edge = top + (bar.value?.offsetHeight ?? 0)
      const way = (group?.getBoundingClientRect().top ?? edge) - edge
      page?.scrollTo(tab ? (page.scroller.value?.scrollTop ?? 0) + way : 0, 300)
    },
  }
}
