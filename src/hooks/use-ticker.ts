import { onScopeDispose } from 'vue'
import { onHide, onShow, usePage } from '@/kit/pages'

/**
 * Longest time in ms for which the promise of a call holds back the next calls. This time doubles with each further
 * call, until a promise ends.
 */
const firstWait = 7000

/**
 * Calls the handler at every interval, after `start` and until `stop`. The calls pause while the page is covered or the
 * app is in the background. When the page is shown again, the next call comes at once. Some calls are missed while the
 * phone sleeps, so a handler that measures time must read the clock.
 *
 * If the handler returns a promise, calls are left out until it has ended, but at first for no longer than 7 s.
 * Otherwise, a slow service would never send a response before the next request, which makes it outdated.
 *
 *   const ticker = useTicker(3000, showNextRow)
 *   ticker.start()
 */
export function useTicker(interval: number, handler: () => unknown) {
  const page = usePage()
  let timer: ReturnType<typeof setInterval> | undefined
  let isOn = false
  /** Time in ms until which calls are left out, unless the promise of the latest call ends earlier. */
  let heldUntil = 0
  let longestWait = firstWait

  function call() {
    if (Date.now() < heldUntil) return
    const running = handler()
    if (!(running instanceof Promise)) return
    heldUntil = Date.now() + longestWait
    longestWait *= 2
    void running.finally(() => {
      heldUntil = 0
      longestWait = firstWait
    })
  }
  const stopTimer = () => clearInterval(timer)
  function startTimer() {
    stopTimer()
    timer = setInterval(call, interval)
  }
  onHide(stopTimer)
  onShow(() => {
    if (!isOn) return
    startTimer()
    heldUntil = 0
    call()
  })
  onScopeDispose(stopTimer)

  return {
    /** Whether the calls have been started and not stopped since. */
    isOn: () => isOn,
    start() {
      isOn = true
      if (page?.isTop.value ?? true) startTimer()
    },
    stop() {
      isOn = false
      stopTimer()
    },
  }
}
