import { ref, type Ref } from 'vue'
import { router, usePage } from '@/kit/pages'

interface SideDrag {
  /** Whether a drag that began on this element should move the items. */
  canDrag: (target: Element) => boolean
  /**
   * Whether there is no item in the direction of the drag. The items then follow the finger only a third of the way.
   * `distance` is in px, below 0 for a drag to the left.
   */
  isAtEnd: (distance: number) => boolean
  /**
   * Called when the drag ends. `step` is 1 for a change to the next item on the right, -1 to the left, and 0 for no
   * change. `distance` is the number of px by which the items were moved.
   */
  drop: (step: 1 | 0 | -1, distance: number) => void
}

/**
 * Lets a finger drag items that lie side by side, such as slides. Bind `pointers` to their element by `v-on`, and move
 * the items by `offset`. The element needs the style `touch-action: pan-y pinch-zoom`.
 */
export function useSideDrag(root: Ref<HTMLElement | null>, { canDrag, isAtEnd, drop }: SideDrag) {
  const page = usePage()
  /** Distance in px by which the finger has moved the items, below 0 to the left. */
  const offset = ref(0)
  const isDragging = ref(false)
  let start: PointerEvent | undefined

  /** Whether a touch begins at the page's left edge, where a swipe goes back to the page before. */
  const isBackSwipe = ({ clientX }: PointerEvent) =>
    router.pages.length > 1 && clientX - (page?.scroller.value?.getBoundingClientRect().left ?? 0) < 24

  function beginDrag(event: PointerEvent) {
    endDrag() // a second finger ends the drag
    start = event.isPrimary && !isBackSwipe(event) ? event : undefined
  }

  function followDrag(event: PointerEvent) {
    if (!start || event.pointerId !== start.pointerId) return
    const distance = event.clientX - start.clientX
    if (!isDragging.value) {
      if (Math.abs(distance) < 8 || Math.abs(distance) < Math.abs(event.clientY - start.clientY)) return
      if (!canDrag(start.target as Element)) return void (start = undefined)
      isDragging.value = true
      root.value!.setPointerCapture(event.pointerId) // releasing the mouse then clicks no item
    }
    offset.value = isAtEnd(distance) ? distance / 3 : distance
  }

  function handlePointerUp({ timeStamp }: PointerEvent) {
    if (!isDragging.value) return endDrag()
    const distance = offset.value
    const isFlick = Math.abs(distance) > 20 && timeStamp - start!.timeStamp < 250
    const isFar = Math.abs(distance) > root.value!.clientWidth / 3
    endDrag(isFlick || isFar ? (distance < 0 ? 1 : -1) : 0)
  }

  function endDrag(step: 1 | 0 | -1 = 0) {
    const distance = offset.value
    const wasHeld = isDragging.value
    start = undefined
    isDragging.value = false
    offset.value = 0
    if (wasHeld) drop(step, distance)
  }

  const pointers = {
    pointerdown: beginDrag,
    pointermove: followDrag,
    pointerup: handlePointerUp,
    pointercancel: () => endDrag(),
  }
  return { offset, isDragging, pointers }
}
