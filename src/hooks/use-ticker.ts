import { onScopeDispose } from 'vue'
import { onHide, onShow, usePage } from '@/kit/pages'

/**
 * Calls the handler at every interval, after `start` and until `stop`. The calls pause while the page is covered or the
 * app is in the background. When the page is shown again, the next call comes at once. Some calls are missed while the
 * phone sleeps, so a handler that measures time must read the clock.
 *
 *   const ticker = useTicker(3000, showNextRow)
 *   ticker.start()
 */
export function useTicker(interval: number, handler: () => void) {
  const page = usePage()
  let timer: ReturnType<typeof setInterval> | undefined
  let isOn = false

  const stopTimer = () => clearInterval(timer)
  function startTimer() {
    stopTimer()
    timer = setInterval(handler, interval)
  }
  onHide(stopTimer)
  onShow(() => {
    if (!isOn) return
    startTimer()
    handler()
  })
  onScopeDispose(stopTimer)

  return {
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
