import { getCurrentScope, onScopeDispose } from 'vue'
import { onHide, onShow, usePage } from '@/kit/pages'
import { serverNow } from '@/utils/server-clock'

/** The phone's clock may be set meanwhile, or an answer put it right. */
const longestWait = 10_000

/** Rings once at a moment of the server's clock: never before it, and only while the page is on top. */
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
    /** Instead of what it was set to before. An answer may come when whoever waited for it has gone. */
    set(next = Infinity) {
      moment = next
      rest()
      if (moment < Infinity && scope?.active && (page?.isTop.value ?? true)) timer = setTimeout(look)
    },
  }
}
