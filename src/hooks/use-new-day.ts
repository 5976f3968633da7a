import { serverNow } from '@/utils/server-clock'
import { formatTime, serverTime } from '@/utils/server-time'
import { useAlarm } from './use-alarm'

const day = 24 * 60 * 60 * 1000

/** Rings when a new day has begun for the shop: what a page calls today's is yesterday's from then on. */
export function useNewDay(ring: () => void): void {
  const alarm = useAlarm(() => {
    wait()
    ring()
  })
  const wait = () => alarm.set(serverTime(formatTime(serverNow() + day, 'YYYY-MM-DD')))
  wait()
}
