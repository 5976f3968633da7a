/**
 * Returns event handlers that distinguish a tap from a long press. A press is long if the finger is lifted after 350 ms
 * or later. A touch that moves is a scroll, which calls neither function.
 */
export function useTapOrHold(tap: () => void, hold: () => void) {
  let start: PointerEvent | undefined
  let isLongPress = false
  return {
    pointerdown(touch: PointerEvent) {
      start = touch
      isLongPress = false
    },
    pointercancel: () => (start = undefined),
    pointerup(touch: PointerEvent) {
      if (!start) return
      isLongPress = touch.timeStamp - start.timeStamp >= 350
      const hasMoved = Math.hypot(touch.clientX - start.clientX, touch.clientY - start.clientY) > 10
      if (isLongPress && !hasMoved) hold()
    },
    // Some phones send a click after a long press, which is ignored. A click with a `detail` of 0 comes from the
    // keyboard.
    click: ({ detail }: MouseEvent) => void ((detail && isLongPress) || tap()),
    contextmenu: (event: Event) => event.preventDefault(),
  }
}
