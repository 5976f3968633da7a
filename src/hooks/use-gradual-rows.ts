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
import { scrollOn } from './scroll-on'

/** In ms: so long a tap may wait for its answer. */
const patience = 50

interface List {
  /** None on a page that nobody can see. */
  missing: () => number
  /** Turns to the missing rows that are nearest to the screen, and tells how far away they are, in px. */
  aim: () => number
  /** Tells how many there were. */
  draw: (most: number) => number
  measure: () => void
  /** Puts back in its place what a shopper sees of it. */
  stay: () => void
}
const lists = new Set<List>()
const waiting = () => [...lists].filter(({ missing }) => missing())

/** What is in sight comes first. One row tells how long the others take. */
async function fillFrame() {
  const start = performance.now()
  const nearest = waiting()
    .map((list) => ({ list, way: list.aim() }))
    .toSorted((a, b) => a.way - b.way)
  await nextTick() // a row that still stood there would seem to take no time
  const drawn = new Set<List>()
  let [rows, all] = [1, 0]
  for (const { list } of nearest) {
    for (let some = 1; rows > 0 && some; all += some) {
      some = list.draw(rows)
      drawn.add(list)
      await nextTick()
      const time = performance.now() - start
      rows = Math.floor(((patience - time) * (all + some)) / time)
    }
  }
  for (const { measure } of drawn) measure()
  nearest[0].list.stay()
}

let isDrawing = false
async function draw() {
  if (isDrawing) return
  isDrawing = true
  await nextTick()
  while (waiting().length) {
    await fillFrame()
    await nextFrame()
  }
  isDrawing = false
}

/** In px, by component: the rows of its lists are alike. */
const heights = new WeakMap<object, Ref<number>>()

/** In px, from the screen to an edge above or beneath it. */
const wayTo = (edge: number) => Math.max(-edge, edge - window.innerHeight, 0)

/**
 * As many rows in each frame as let a tap have its answer: all in one task would leave the phone dead. The lists of a page
 * share that time. Given the element that holds nothing but the rows, one under the other, it keeps room for those to come,
 * and begins anew where somebody has scrolled past all that is drawn; where they stand otherwise, say how many come at once.
 */
export function useGradualRows<T>(rows: () => T[], list: number | Readonly<Ref<HTMLElement | null>>): ComputedRef<T[]> {
  const [root, first] = isRef(list) ? [list, 0] : [undefined, list]
  /** The first row that is drawn, and the one after the last. */
  const from = ref(0)
  const to = ref(first)
  const later = () => Math.max(rows().length - to.value, 0)

  const { type } = getCurrentInstance()!
  const height = heights.get(type) ?? ref(0)
  heights.set(type, height)
  const room = computed(() => [from.value * height.value, later() * height.value])
  watch(
    () => [root?.value, ...room.value] as const,
    ([element, above, beneath]) => {
      if (!element) return
      element.style.paddingTop = above ? `${above}px` : ''
      element.style.paddingBottom = beneath ? `${beneath}px` : ''
    },
    { flush: 'post' },
  )

  const page = usePage()
  let goesUp = false
  /** Which end of it stays where it is, and where that was. */
  let edge: 'top' | 'bottom'
  let place: number | undefined
  const own: List = {
    missing: () => (page?.isTop.value === false ? 0 : from.value + later()),
    aim() {
      place = undefined
      if (!root?.value || !height.value) return 0
      const box = root.value.getBoundingClientRect()
      const [screen, all] = [window.innerHeight, rows().length]
      let [start, end] = [box.top + room.value[0], box.bottom - room.value[1]]
      if (box.top < screen && box.bottom > 0 && (start > screen || end < -height.value)) {
        const isAtEnd = box.bottom <= screen
        from.value = to.value = isAtEnd ? all : Math.min(Math.max(Math.floor(-box.top / height.value), 0), all)
        start = end = isAtEnd ? box.bottom : 0
      }
      goesUp = !later() || (from.value > 0 && wayTo(start) < wayTo(end))
      edge = (goesUp ? start < screen : end < 0) ? 'bottom' : 'top'
      place = box[edge]
      return wayTo(goesUp ? start : end)
    },
    draw(most) {
      const some = Math.min(most, goesUp ? from.value : later())
      if (goesUp) from.value -= some
      else to.value += some
      return some
    },
    measure() {
      const all = root?.value?.offsetHeight
      if (all && !height.value) height.value = Math.round(all / (to.value - from.value))
    },
    stay() {
      if (root?.value && place !== undefined) scrollOn(root.value, root.value.getBoundingClientRect()[edge] - place)
    },
  }
  lists.add(own)
  onScopeDispose(() => lists.delete(own))
  watch(
    () => rows().length,
    (length) => {
      to.value = Math.max(Math.min(to.value, length), first)
      from.value = Math.min(from.value, to.value)
      void draw()
    },
    { immediate: true },
  )
  onShow(() => void draw())
  return computed(() => rows().slice(from.value, to.value))
}
