import { getCurrentScope, onScopeDispose } from 'vue'
import { onHide, onShow, usePage } from '@/kit/pages'
import { serverNow } from '@/utils/server-clock'

/**
 * Longest time in ms until the alarm checks `serverNow()` again. Meanwhile, the phone's clock may have been changed, or
 * a response may have corrected the server's time.
 */
const longestWait = 10_000

/**
 * Calls `ring` once at a certain time by the server's clock, never earlier. If the page is covered at that time, the
 * call waits until the page is shown again. Countdowns and `reloadAt` are built on this hook.
 *
 *   const alarm = useAlarm(closeSale)
 *   alarm.set(parseServerTime(sale.endTime))
 */
export function useAlarm(ring: () => void) {
  const page = usePage()
  const scope = getCurrentScope()
  let ringTime = Infinity
  let timer: ReturnType<typeof setTimeout> | undefined

  const stopTimer = () => clearTimeout(timer)
  function ringOrWait() {
    stopTimer()
    if (!(ringTime < Infinity)) return
    const wait = ringTime - serverNow()
    if (wait > 0) return void (timer = setTimeout(ringOrWait, Math.min(wait, longestWait)))
    ringTime = Infinity
    ring()
  }
  onHide(stopTimer)
  onShow(ringOrWait)
  onScopeDispose(stopTimer)

  return {
    /**
     * Sets the time of the next call, in place of the earlier one. Without a time, `ring` is no longer called. Does
     * nothing once the component is gone, since a late response may still call this function.
     */
    set(next = Infinity) {
      ringTime = next
      stopTimer()
      if (ringTime < Infinity && scope?.active && (page?.isTop.value ?? true)) timer = setTimeout(ringOrWait)
    },
  }
}
