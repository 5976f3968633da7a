import { computed, onScopeDispose, ref } from 'vue'
import { useNavbarHeight } from '@/hooks'
import { onPageScroll, usePage } from '@/kit/pages'

const allSections = [
  { id: 'product_dtype_item', name: '商品' },
  { id: 'product_dtype_comment', name: '评价' },
  { id: 'product_dtype_detail', name: '详情' },
  { id: 'goods-recommend-details', name: '相似商品' },
]

/** The titles in the navigation bar: a tap leads to the section, and scrolling marks the one that is read. */
export function useSections(hasComments: () => boolean) {
  const page = usePage()!
  const barHeight = useNavbarHeight()
  const menus = computed(() => allSections.filter(({ id }) => hasComments() || id !== 'product_dtype_comment'))
  const current = ref(0)

  /** Sections are looked for in their own page: another product page may lie beneath. */
  function topOf(id: string): number | undefined {
    const scroller = page.scroller.value!
    const element = scroller.querySelector(`[data-section="${id}"]`)
    return element ? element.getBoundingClientRect().top - scroller.getBoundingClientRect().top : undefined
  }

  /** While the page is on its way to a section, those that pass by aren't marked. */
  let jump: ReturnType<typeof setTimeout> | undefined
  const awaitEnd = (time: number) => {
    clearTimeout(jump)
    jump = setTimeout(arrive, time)
  }
  onScopeDispose(() => clearTimeout(jump))

  /** How often the way may go on: goods get their height only when they are near, and until then the page ends early. */
  let triesLeft = 0
  const stay = () => (triesLeft = 0)
  function arrive() {
    jump = undefined
    const isShort = (topOf(menus.value[current.value].id) ?? 0) > barHeight + 8
    if (isShort && triesLeft-- > 0) lead(current.value)
  }

  function lead(index: number) {
    const scroller = page.scroller.value!
    const top = menus.value[index] && topOf(menus.value[index].id)
    if (top === undefined) return
    current.value = index
    awaitEnd(500)
    page.scrollTo(index ? scroller.scrollTop + top - barHeight : 0, 200)
  }

  function handleTabClick(index: number) {
    triesLeft = 4
    page.scroller.value!.addEventListener('touchstart', stay, { once: true, passive: true })
    lead(index)
  }

  onPageScroll(() => {
    if (jump) return awaitEnd(150)
    const read = menus.value.findLastIndex(({ id }) => (topOf(id) ?? Infinity) <= barHeight + 8)
    if (read >= 0) current.value = read
  })

  return { menus, current, handleTabClick }
}
