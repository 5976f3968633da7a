import { watch } from 'vue'
import { logUnlessRefused, showRefusal } from '@/utils/failures'
import { serverNow } from '@/utils/server-clock'
import { parseServerTime } from '@/utils/server-time'
import { useAlarm } from './use-alarm'

type Time = number | string | null | undefined

const longestPause = 60_000

/**
 * Reloads data at the times that `times` returns, such as the end of a promotion. As long as `times` returns a time in
 * the past, the reload is repeated, with growing pauses of up to a minute. `times` should therefore leave out the end
 * of a promotion that is over.
 *
 *   reloadAt(() => order.data?.countDownEndTimeStr, order.reload)
 */
export function reloadAt(times: () => Time | Time[], reload: () => unknown): void {
  let pause = 1000
  let nextTime = Infinity

  const alarm = useAlarm(async () => {
    const isRepeated = serverNow() < nextTime
    pause = isRepeated ? Math.min(2 * pause, longestPause) : 1000
    try {
      await reload()
    } catch (error) {
      const report = isRepeated ? logUnlessRefused : showRefusal
      report('reload', error)
    }
    scheduleReload()
  })

  function scheduleReload() {
    const now = serverNow()
    const moments = [times()].flat().map((time) => (time ? parseServerTime(time) : NaN))
    nextTime = Math.min(...moments.filter((moment) => moment > now))
    const isOverdue = moments.some((moment) => moment <= now)
    alarm.set(isOverdue ? Math.min(nextTime, now + pause) : nextTime)
  }
  watch(() => String(times()), scheduleReload, { immediate: true })
}
