import { ref, watch } from 'vue'

/** More than a list needs to take a pull for itself. */
const slop = 12

interface SheetDrag {
  isOpen: () => boolean
  /** Whether the sheet may also be drawn up. */
  canRise: () => boolean
  /** The finger has let go after this way in px. */
  drop: (way: number, isFlick: boolean) => void
}

/** Lets a finger move a bottom sheet, unless what lies under the finger scrolls or turns that way itself. */
export function useSheetDrag({ isOpen, canRise, drop }: SheetDrag) {
  /** How far the finger has moved the sheet, in px. */
  const offset = ref(0)
  const isHeld = ref(false)
  let start: { x: number; y: number; time: number } | undefined

  function begin({ touches, timeStamp }: TouchEvent) {
    start = touches.length === 1 ? { x: touches[0].clientX, y: touches[0].clientY, time: timeStamp } : undefined
  }

  function move(event: TouchEvent) {
    if (!start) return
    const way = event.touches[0].clientY - start.y
    if (!isHeld.value) {
      const aside = Math.abs(event.touches[0].clientX - start.x)
      if (Math.max(Math.abs(way), aside) < slop) return
      const isOurs = Math.abs(way) > aside && (canRise() || (way > 0 && !isScrolled(event)))
      if (!isOurs || event.defaultPrevented || !event.cancelable) return void (start = undefined)
      isHeld.value = true
    }
    event.preventDefault()
    offset.value = canRise() ? way : Math.max(0, way)
  }

  function end({ type, timeStamp }: TouchEvent) {
    if (!isHeld.value) return
    isHeld.value = false
    if (type === 'touchend') drop(offset.value, offset.value > 40 && timeStamp - start!.time < 250)
  }

  // A sheet that was drawn away leaves from where the finger let go; any other returns to its place.
  watch([isOpen, isHeld], ([open, held]) => {
    if (open && !held) offset.value = 0
  })

  return { offset, isHeld, touches: { touchstart: begin, touchmove: move, touchend: end, touchcancel: end } }
}

function isScrolled({ target, currentTarget }: TouchEvent): boolean {
  for (let element = target as Element | null; element && element !== currentTarget; element = element.parentElement)
    if (element.scrollTop > 0) return true
  return false
}
