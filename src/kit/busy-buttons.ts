/** Buttons that show their new state at once, such as a like, a tab or "+". Each tap on them counts. */
const immediate = '[aria-pressed], [aria-checked], [aria-selected], [data-repeats]'

/** Vue's numbers for calls of listeners, of elements and of components. Hooks and watchers have others. */
const listenerCalls = [5, 6]

/** Number of running actions of each button. */
const running = new WeakMap<Element, number>()

function addRunning(button: Element, added: 1 | -1) {
  const count = (running.get(button) ?? 0) + added
  running.set(button, count)
  if (count) button.ariaBusy = 'true'
  else button.removeAttribute('aria-busy')
}

/**
 * Marks the tapped button as busy until `action` has ended. The button then shows a spinner and ignores taps. Vue calls
 * this function for each event listener that returns a promise, so pages need no code for it: see
 * `scripts/vite/busy-buttons.ts`.
 */
export function markTappedButton<Result>(action: Promise<Result>, vueCall: number): Promise<Result> {
  const { type, target, currentTarget } = window.event ?? {}
  const isTap = listenerCalls.includes(vueCall) && (type === 'click' || type === 'keydown')
  // The listener may be that of an element around the button.
  const button = isTap && (target as Element).closest('button, [data-press]')
  if (button && (currentTarget as Element).contains(button) && !button.matches(immediate)) {
    addRunning(button, 1)
    const end = () => addRunning(button, -1)
    action.then(end, end)
  }
  return action
}
