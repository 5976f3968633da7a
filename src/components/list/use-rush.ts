import { onScopeDispose } from 'vue'

/** In px a millisecond: at this speed nobody reads, and a fling needs another half second to end. */
const flying = 1.5
/** In ms from one scroll to the next: a frame was left out. */
const late = 25
/** In ms: longer than a finger takes to fling again. */
const calm = 200

/**
 * Notices when a list flies by and the phone falls behind with its frames. A phone that keeps up never has a rush.
 * `follow` is told at every scroll where the list stands.
 */
export function useRush(onChange: (isOn: boolean) => void) {
  const rush = { isOn: false, follow }
  let before = { top: 0, time: -Infinity }
  let flewAt = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  function follow(top: number) {
    if (top === before.top) return
    const time = performance.now()
    const passed = time - before.time
    const isFlying = Math.abs(top - before.top) / passed > flying
    before = { top, time }
    if (!isFlying) return
    flewAt = time
    if (rush.isOn || passed < late || passed > calm) return
    onChange((rush.isOn = true))
    awaitCalm()
  }

  function awaitCalm() {
    const left = flewAt + calm - performance.now()
    if (left > 0) timer = setTimeout(awaitCalm, left)
    else onChange((rush.isOn = false))
  }
  return rush
}
