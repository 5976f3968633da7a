import { onScopeDispose, watch, type Ref } from 'vue'

interface Handlers {
  move: (event: TouchEvent) => void
  end: (event: TouchEvent) => unknown
  /** The phone has taken the finger for something of its own. */
  cancel: (event: TouchEvent) => unknown
}

/** What a finger has touched hears of it to the end, even if something new has taken its place on the page meanwhile. */
export function followTouch(target: EventTarget, { move, end, cancel }: Handlers): void {
  const touch = new AbortController()
  const options = { passive: true, signal: touch.signal }
  const last = (act: Handlers['end']) => (event: Event) => {
    touch.abort()
    act(event as TouchEvent)
  }
  target.addEventListener('touchmove', move as EventListener, options)
  target.addEventListener('touchend', last(end), options)
  target.addEventListener('touchcancel', last(cancel), options)
}

/** Hears each finger that comes down on the element, whose scrolling never waits for it. */
export function onTouchStart(element: Ref<HTMLElement | null>, begin: (event: TouchEvent) => void): void {
  const leave = (old?: HTMLElement | null) => old?.removeEventListener('touchstart', begin)
  watch(
    element,
    (now, before) => {
      leave(before)
      now?.addEventListener('touchstart', begin, { passive: true })
    },
    { immediate: true, flush: 'post' },
  )
  onScopeDispose(() => leave(element.value))
}
