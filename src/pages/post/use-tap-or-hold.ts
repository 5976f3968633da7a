/** Tells a tap from a long press. A touch that moves is a scroll. */
export function useTapOrHold(tap: () => void, hold: () => void) {
  let start: PointerEvent | undefined
  let isHeld = false
  return {
    pointerdown(touch: PointerEvent) {
      start = touch
      isHeld = false
    },
    pointercancel: () => (start = undefined),
    pointerup(touch: PointerEvent) {
      if (!start) return
      isHeld = touch.timeStamp - start.timeStamp >= 350
      const hasMoved = Math.hypot(touch.clientX - start.clientX, touch.clientY - start.clientY) > 10
      if (isHeld && !hasMoved) hold()
    },
    // Not every phone follows a long press with a click. One without a touch comes from the keyboard.
    click: ({ detail }: MouseEvent) => void ((detail && isHeld) || tap()),
    contextmenu: (event: Event) => event.preventDefault(),
  }
}
