import {
  computed,
  getCurrentInstance,
  isRef,
  nextTick,
  onScopeDispose,
  ref,
  watch,
  type ComputedRef,
  type Ref,
} from 'vue'
import { nextFrame } from '@/kit/next-task'
import { onShow, usePage } from '@/kit/pages'

/** In ms: so long a tap may wait for its answer. */
const patience = 50

interface List {
  /** None on a page that nobody can see. */
  missing: () => number
  count: Ref<number>
  measure: () => void
}
/** From top to bottom. */
const lists = new Set<List>()
const nextList = () => [...lists].find(({ missing }) => missing())

/** One row tells how long the others take. */
async function fillFrame() {
  const start = performance.now()
  const drawn = new Set<List>()
  for (let [list, rows] = [nextList(), 1], all = 0; list && rows > 0; list = nextList()) {
    const some = Math.min(rows, list.missing())
    list.count.value += some
    all += some
    drawn.add(list)
    await nextTick()
    const time = performance.now() - start
    rows = Math.floor(((patience - time) * all) / time)
  }
  for (const { measure } of drawn) measure()
}

let isDrawing = false
async function draw() {
  if (isDrawing) return
  isDrawing = true
  await nextTick()
  while (nextList()) {
    await fillFrame()
    await nextFrame()
  }
  isDrawing = false
}

/** In px, by component: the rows of its lists are alike. */
const heights = new WeakMap<object, Ref<number>>()

/**
 * As many rows in each frame as let a tap have its answer: all in one task would leave the phone dead. The lists of a page
 * share that time. Given the element that holds nothing but the rows, one under the other, it keeps room for those to come;
 * where they stand otherwise, say how many come at once.
 */
export function useGradualRows<T>(rows: () => T[], list: number | Readonly<Ref<HTMLElement | null>>): ComputedRef<T[]> {
  const [root, first] = isRef(list) ? [list, 0] : [undefined, list]
  const count = ref(first)
  const missing = () => Math.max(rows().length - count.value, 0)

  const { type } = getCurrentInstance()!
  const height = heights.get(type) ?? ref(0)
  heights.set(type, height)
  const room = computed(() => missing() * height.value)
  watch(
    () => [root?.value, room.value] as const,
    ([element, room]) => element && (element.style.paddingBottom = room ? `${room}px` : ''),
    { flush: 'post' },
  )

  const page = usePage()
  const own: List = {
    missing: () => (page?.isTop.value === false ? 0 : missing()),
    count,
    measure() {
      const all = root?.value?.offsetHeight
      if (all && !height.value) height.value = Math.round((all - room.value) / count.value)
    },
  }
  lists.add(own)
  onScopeDispose(() => lists.delete(own))
  watch(
    () => rows().length,
    (length) => {
      count.value = Math.max(Math.min(count.value, length), first)
      void draw()
    },
    { immediate: true },
  )
  onShow(() => void draw())
  return computed(() => rows().slice(0, count.value))
}
