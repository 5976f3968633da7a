import { ref, watch } from 'vue'

/**
 * Distance in px that a finger has to move before the sheet follows it. A list inside the sheet reacts to a shorter
 * move, so it can handle the gesture first.
 */
const slop = 12

interface SheetDrag {
  isOpen: () => boolean
  /** Whether the sheet can also be dragged up. */
  canRise: () => boolean
  /**
   * Called when the finger lifts. `distance` is the distance in px that the sheet was dragged, positive if downwards.
   */
  drop: (distance: number, isFlick: boolean) => void
}

/**
 * Lets a finger drag a bottom sheet. If the content under the finger can itself be scrolled or swiped in this
 * direction, the content moves instead.
 */
export function useSheetDrag({ isOpen, canRise, drop }: SheetDrag) {
  /** Distance in px by which the finger has moved the sheet. */
  const offset = ref(0)
  const isHeld = ref(false)
  let start: { x: number; y: number; time: number } | undefined

  function startDrag({ touches, timeStamp }: TouchEvent) {
    start = touches.length === 1 ? { x: touches[0].clientX, y: touches[0].clientY, time: timeStamp } : undefined
  }

  function dragSheet(event: TouchEvent) {
    if (!start) return
    const distance = event.touches[0].clientY - start.y
    if (!isHeld.value) {
      const aside = Math.abs(event.touches[0].clientX - start.x)
      if (Math.max(Math.abs(distance), aside) < slop) return
      const isOurs = Math.abs(distance) > aside && (canRise() || (distance > 0 && !isContentScrolled(event)))
      if (!isOurs || event.defaultPrevented || !event.cancelable) return void (start = undefined)
      isHeld.value = true
    }
    event.preventDefault()
    offset.value = canRise() ? distance : Math.max(0, distance)
  }

  function endDrag({ type, timeStamp }: TouchEvent) {
    if (!isHeld.value) return
    isHeld.value = false
    if (type === 'touchend') drop(offset.value, offset.value > 40 && timeStamp - start!.time < 250)
  }

  // Moves an open sheet back to its place after a drag. A sheet that closes keeps its offset, so that it slides out
  // from where the finger let go.
  watch([isOpen, isHeld], ([open, held]) => {
    if (open && !held) offset.value = 0
  })

  return {
    offset,
    isHeld,
    touches: { touchstart: startDrag, touchmove: dragSheet, touchend: endDrag, touchcancel: endDrag },
  }
}

function isContentScrolled({ target, currentTarget }: TouchEvent): boolean {
  for (let element = target as Element | null; element && element !== currentTarget; element = element.parentElement)
    if (element.scrollTop > 0) return true
  return false
}
