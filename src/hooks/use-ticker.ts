import { onScopeDispose } from 'vue'
import { onHide, onShow, usePage } from '@/kit/pages'

/**
 * Calls the handler at every interval, from `start` to `stop`. The calls pause while the page is covered, and the next
 * one comes at once when the page is shown again. Calls are missed while the phone sleeps, so the handler must read the
 * clock instead of counting them.
 *
 *   const ticker = useTicker(3000, showNextRow)
 *   ticker.start()
 */
export function useTicker(interval: number, handler: () => void) {
  const page = usePage()
  let timer: ReturnType<typeof setInterval> | undefined
  let isOn = false

  const rest = () => clearInterval(timer)
  function run() {
    rest()
    timer = setInterval(handler, interval)
  }
  onHide(rest)
  onShow(() => {
    if (!isOn) return
    run()
    handler()
  })
  onScopeDispose(rest)

  return {
    start() {
      isOn = true
      if (page?.isTop.value ?? true) run()
    },
    stop() {
      isOn = false
      rest()
    },
  }
}
