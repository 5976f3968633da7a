import { ref, watch, type Ref } from 'vue'
import { serverNow } from '@/utils/server-clock'
import { parseServerTime } from '@/utils/server-time'
import { useAlarm } from './use-alarm'

/**
 * Whether a time has passed by the server's clock. The value becomes true by itself at that time. Without a time it is
 * false.
 *
 *   const isOver = useHasPassed(() => activity.data?.endTime)
 */
export function useHasPassed(time: () => number | string | null | undefined): Readonly<Ref<boolean>> {
  const hasPassed = ref(false)
  const alarm = useAlarm(updateHasPassed)
  function updateHasPassed() {
    const moment = parseServerTime(time() || NaN)
    hasPassed.value = moment <= serverNow()
    alarm.set(hasPassed.value ? undefined : moment)
  }
  watch(time, updateHasPassed, { immediate: true })
  return hasPassed
}
