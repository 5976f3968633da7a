import {
  computed,
  getCurrentInstance,
  isRef,
  nextTick,
  onScopeDispose,
  ref,
  shallowReactive,
  watch,
  type ComputedRef,
  type Ref,
} from 'vue'
import { nextFrame } from '@/kit/next-task'
import { onShow, usePage } from '@/kit/pages'
import { scrollOn } from '@/utils/scroll-on'

/** In ms: so long a tap may wait for its answer. */
const patience = 50

/** What a row takes on this phone, in ms and in px. */
interface Usual {
  time: number
  height: number
}
/** By components: the rows of a component's lists are alike. */
const usuals = new WeakMap<object, Usual>()

interface List {
  usual: Usual
  /** Holds nothing but the rows, one under the other. */
  root?: Readonly<Ref<HTMLElement | null>>
  /** How many rows are drawn. */
  count: Ref<number>
  /** How many are to come; none while nobody can see the page. */
  missing: () => number
  /** What is kept for them, in px. */
  room: Readonly<Ref<number>>
}
const lists = new Set<List>()

/** Where a list stands on the screen, in px. */
function look(list: List) {
  const { usual, root, room } = list
  const { width, height, bottom } = root?.value?.getBoundingClientRect() ?? new DOMRect()
  const next = bottom - room.value
  const isSeen = width > 0 && next > -usual.height && next < innerHeight
  return {
    list,
    height,
    isAbove: next < 0,
    distance: Math.max(next - innerHeight, -bottom, 0),
    /** How many of the missing rows belong onto the screen; one, where only that can tell how high they are. */
    seen: width && !usual.height ? 1 : isSeen ? Math.ceil((innerHeight - next) / usual.height) : 0,
  }
}
type Place = ReturnType<typeof look>

const sum = (numbers: number[]) => numbers.reduce((all, one) => all + one, 0)

function learn(usual: Usual, time: number) {
  const drawn = [...lists].filter((list) => list.usual === usual).map(look)
  const known = drawn.filter(({ height }) => height)
  const rows = sum(known.map(({ list }) => list.count.value))
  usual.time = time
  if (rows) usual.height = sum(known.map(({ list, height }) => height - list.room.value)) / rows
}

/** Rows above the screen differ from the room that was kept for them: only iPhones leave it to the page to stay in place. */
function holdSight(before: Place[]) {
  if (CSS.supports('overflow-anchor', 'auto')) return
  const above = before.filter(({ isAbove }) => isAbove)
  scrollOn(above[0]?.list.root?.value, sum(above.map(({ list, height }) => look(list).height - height)))
}

let isDrawing = false
/** Draws until a moment of this task, and what is in sight even if that has passed. */
async function drawRows(end = 0) {
  if (isDrawing) return
  isDrawing = true
  for (let places: Place[] = []; ;) {
    await nextTick()
    holdSight(places)
    places = [...lists].filter(({ missing }) => missing()).map(look)
    places.sort((one, other) => other.seen - one.seen || one.distance - other.distance)
    const start = performance.now()
    const usual = places[0]?.list.usual
    const affordable = Math.round((end - start) / Math.min(usual?.time, patience))
    if (!places[0]?.seen && !(affordable > 0)) break
    let count = 0
    for (const { list, seen } of places) {
      if (list.usual !== usual || (count && !usual.height)) continue
      const rows = Math.min(Math.max(seen, affordable - count, 0), list.missing())
      list.count.value += rows
      count += rows
    }
    await nextTick()
    learn(usual, (performance.now() - start) / count)
  }
  isDrawing = false
  void drawOn()
}

let isWaiting = false
async function drawOn() {
  if (isWaiting || ![...lists].some(({ missing }) => missing())) return
  isWaiting = true
  await nextFrame()
  isWaiting = false
  void drawRows(performance.now() + patience)
}

/**
 * The rows in sight at once, then as many in each frame as let a tap have its answer, from top to bottom: all in one task
 * would leave the phone dead. The lists of a page share that time. Given the element that holds nothing but the rows, one
 * under the other, it keeps room for those to come; where they stand otherwise, say how many come at once.
 */
export function useGradualRows<T>(rows: () => T[], list: number | Readonly<Ref<HTMLElement | null>>): ComputedRef<T[]> {
  const [root, first] = isRef(list) ? [list, 0] : [undefined, list]
  const count = ref(first)
  const page = usePage()

  const { type } = getCurrentInstance()!
  const usual = usuals.get(type) ?? shallowReactive({ time: Infinity, height: 0 })
  usuals.set(type, usual)

  const missing = () => Math.max(rows().length - count.value, 0)
  const room = computed(() => missing() * usual.height)
  watch(
    () => [root?.value, room.value] as const,
    ([element, height]) => element && (element.style.paddingBottom = height ? `${height}px` : ''),
    { flush: 'post' },
  )

  const own: List = { usual, root, count, room, missing: () => (page?.isTop.value === false ? 0 : missing()) }
  lists.add(own)
  onScopeDispose(() => lists.delete(own))
  watch(
    () => rows().length,
    (length) => {
      count.value = Math.max(Math.min(count.value, length), first)
      void drawRows()
    },
    { immediate: true },
  )
  onShow(() => void drawRows())
  return computed(() => rows().slice(0, count.value))
}
