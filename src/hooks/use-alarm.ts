import { getCurrentScope, onScopeDispose } from 'vue'
import { onHide, onShow, usePage } from '@/kit/pages'
import { serverNow } from '@/utils/server-clock'

/**
 * Longest time in ms until the clock is read again. The phone's clock may be changed, or a response may correct the
 * server's time.
 */
const longestWait = 10_000

/**
 * Calls `ring` once at a certain time by the server's clock, never earlier. If the page is covered at that time, the
 * call waits until the page is shown again. Countdowns and `reloadAt` are built on this hook.
 *
 *   const alarm = useAlarm(closeSale)
 *   alarm.set(serverTime(sale.endTime))
 */
export function useAlarm(ring: () => void) {
  const page = usePage()
  const scope = getCurrentScope()
  let moment = Infinity
  let timer: ReturnType<typeof setTimeout> | undefined

  const rest = () => clearTimeout(timer)
  function look() {
    rest()
    if (!(moment < Infinity)) return
    const wait = moment - serverNow()
    if (wait > 0) return void (timer = setTimeout(look, Math.min(wait, longestWait)))
    moment = Infinity
    ring()
  }
  onHide(rest)
  onShow(look)
  onScopeDispose(rest)

  return {
    /**
     * Sets the time of the next call, in place of the earlier one. Without a time, there is no call. Has no effect once
     * the component is gone, since a late response may still call this function.
     */
    set(next = Infinity) {
      moment = next
      rest()
      if (moment < Infinity && scope?.active && (page?.isTop.value ?? true)) timer = setTimeout(look)
    },
  }
}
