import './press.css'

let pressed: Element | null | undefined

function release() {
  pressed?.removeAttribute('data-pressed')
  pressed = null
}

/*
 * Whatever carries `data-press` gets `data-pressed` in the frame in which a finger touches it, and loses it when the
 * finger lifts or scrolls. `:active` comes too late for that: a web view first waits whether the touch is a scroll.
 * A tap that is over within one frame draws nothing: what it opens comes sooner.
 * press.css gives the look, and small buttons more room for the finger.
 */
document.addEventListener(
  'pointerdown',
  ({ target }) => {
    release()
    pressed = target instanceof Element ? target.closest('[data-press]:not(:disabled)') : null
    if (pressed) requestAnimationFrame(() => pressed?.setAttribute('data-pressed', ''))
  },
  { capture: true, passive: true },
)
for (const end of ['pointerup', 'pointercancel'])
  document.addEventListener(end, release, { capture: true, passive: true })
