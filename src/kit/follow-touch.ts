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
