import { ref, type Ref } from 'vue'
import { router, usePage } from '@/kit/pages'

interface SideDrag {
  /** Whether a drag that began there is for us. */
  isWanted: (target: Element) => boolean
  /** Nothing stands where a drag by this way in px leads: it gives in only a little. */
  isEnd: (way: number) => boolean
  /** The finger has let go after this way in px: the next one on the right has come (1), that on the left (-1) or none. */
  drop: (step: 1 | 0 | -1, way: number) => void
}

/** Lets a finger draw things that stand side by side. The element needs `touch-action: pan-y pinch-zoom`. */
export function useSideDrag(root: Ref<HTMLElement | null>, { isWanted, isEnd, drop }: SideDrag) {
  const page = usePage()
  /** How far the finger has drawn them, in px. */
  const offset = ref(0)
  const isHeld = ref(false)
  let start: PointerEvent | undefined

  /** On a page with a way back, its left edge belongs to that. */
  const isWayBack = ({ clientX }: PointerEvent) =>
    router.pages.length > 1 && clientX - (page?.scroller.value?.getBoundingClientRect().left ?? 0) < 24

  function begin(event: PointerEvent) {
    letGo() // a second finger wants something else
    start = event.isPrimary && !isWayBack(event) ? event : undefined
  }

  function move(event: PointerEvent) {
    if (!start || event.pointerId !== start.pointerId) return
    const way = event.clientX - start.clientX
    if (!isHeld.value) {
      if (Math.abs(way) < 8 || Math.abs(way) < Math.abs(event.clientY - start.clientY)) return
      if (!isWanted(start.target as Element)) return void (start = undefined)
      isHeld.value = true
      root.value!.setPointerCapture(event.pointerId) // a mouse that is let go here taps nothing
    }
    offset.value = isEnd(way) ? way / 3 : way
  }

  function end({ timeStamp }: PointerEvent) {
    if (!isHeld.value) return letGo()
    const way = offset.value
    const isFlick = Math.abs(way) > 20 && timeStamp - start!.timeStamp < 250
    const isFar = Math.abs(way) > root.value!.clientWidth / 3
    letGo(isFlick || isFar ? (way < 0 ? 1 : -1) : 0)
  }

  function letGo(step: 1 | 0 | -1 = 0) {
    const way = offset.value
    const wasHeld = isHeld.value
    start = undefined
    isHeld.value = false
    offset.value = 0
    if (wasHeld) drop(step, way)
  }

  const pointers = { pointerdown: begin, pointermove: move, pointerup: end, pointercancel: () => letGo() }
  return { offset, isHeld, pointers }
}
