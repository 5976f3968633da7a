import { onScopeDispose, watch, type Ref } from 'vue'

interface Handlers {
  move: (event: TouchEvent) => void
  end: (event: TouchEvent) => unknown
  /** Called when the phone takes over the touch, such as for scrolling. */
  cancel: (event: TouchEvent) => unknown
}

/**
 * Calls the handlers for the rest of a touch that began on `target`. All events of a touch go to the element where it
 * began, even if that has been removed from the page meanwhile.
 */
export function followTouch(target: EventTarget, { move, end, cancel }: Handlers): void {
  const touch = new AbortController()
  const options = { passive: true, signal: touch.signal }
  const stopFollowingThen = (act: Handlers['end']) => (event: Event) => {
    touch.abort()
    act(event as TouchEvent)
  }
  target.addEventListener('touchmove', move as EventListener, options)
  target.addEventListener('touchend', stopFollowingThen(end), options)
  target.addEventListener('touchcancel', stopFollowingThen(cancel), options)
}

/**
 * Calls `begin` for each touch that starts on the element. The listener is passive, so scrolling never waits for it.
 */
export function onTouchStart(element: Ref<HTMLElement | null>, begin: (event: TouchEvent) => void): void {
  const stopListening = (old?: HTMLElement | null) => old?.removeEventListener('touchstart', begin)
  watch(
    element,
    (now, before) => {
      stopListening(before)
      now?.addEventListener('touchstart', begin, { passive: true })
    },
    { immediate: true, flush: 'post' },
  )
  onScopeDispose(() => stopListening(element.value))
}
