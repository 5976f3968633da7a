import { serverNow } from '@/utils/server-clock'
import { formatTime, parseServerTime } from '@/utils/server-time'
import { useAlarm } from './use-alarm'

const day = 24 * 60 * 60 * 1000

/**
 * Calls `ring` after every midnight in Beijing, since a page's data about "today" are then out of date:
 * `useNewDay(record.reload)`.
 */
export function useNewDay(ring: () => void): void {
  const alarm = useAlarm(() => {
    setAlarm()
    ring()
  })
  const setAlarm = () => alarm.set(parseServerTime(formatTime(serverNow() + day, 'YYYY-MM-DD')))
  setAlarm()
}
