import { computed, reactive, ref, watch, type Ref } from 'vue'
import { countdownTime } from '@/utils/countdown-time'
import { serverNow } from '@/utils/server-clock'
import { useAlarm } from './use-alarm'

interface TimeLeftOptions {
  /** Time in ms between two updates. The time left is rounded up to whole steps, so that 0 appears only at the end. */
  step?: number
  /**
   * Whether the countdown is on the screen. While it isn't, `left` isn't updated, but `onEnd` is still called in time.
   */
  isInSight?: Readonly<Ref<boolean>>
}

/**
 * Counts down to a time of the server's clock. `left` is the time left in ms.
 *
 *   const { left, countDownTo } = useTimeLeft(closeSale)
 *   countDownTo(parseServerTime(sale.endTime))
 */
export function useTimeLeft(onEnd?: () => void, { step = 1000, isInSight }: TimeLeftOptions = {}) {
  const left = ref(0)
  let end = NaN
  let isRunning = false
  const alarm = useAlarm(() => {
    if (serverNow() < end) return updateTimeLeft()
    left.value = 0
    isRunning = false
    onEnd?.()
  })

  function updateTimeLeft() {
    left.value = Math.max(Math.ceil((end - serverNow()) / step) * step, 0)
    alarm.set(isInSight?.value === false ? end : end - Math.max(left.value - step, 0))
  }
  watch(
    () => isInSight?.value,
    () => isRunning && updateTimeLeft(),
  )

  return {
    left: left as Readonly<Ref<number>>,
    /** Starts the countdown to `moment`, in ms since 1970. If that time has passed, the countdown ends at once. */
    countDownTo(moment: number) {
      end = moment
      isRunning = true
      updateTimeLeft()
    },
    stop() {
      isRunning = false
      alarm.set()
    },
  }
}

interface CountDownOptions {
  /** Time at which the first countdown ends, such as the start of a sale, in ms since 1970. */
  firstDate?: number
  /** Time at which the second countdown ends, such as the end of the sale, in ms since 1970. */
  secondDate?: number
  firstText?: string
  secondText?: string
  /** Whether `days` is shown, so that `hours` stays below 24. Otherwise `hours` includes the days. */
  showDays?: boolean
  firstEndFn?: () => void
  secondEndFn?: () => void
  /** Called if both times have already passed, so that there is nothing to count down. */
  endFn?: () => void
  isInSight?: Readonly<Ref<boolean>>
}

/**
 * Counts down to the start of an event, then to its end. Returns the time left in parts, such as "05" for `minutes`,
 * and as `text` the `firstText` or `secondText` that belongs to the countdown.
 */
export function useCountDown({
  firstDate = 0,
  secondDate = 0,
  firstText = '',
  secondText = '',
  showDays = false,
  firstEndFn,
  secondEndFn,
  endFn,
  isInSight,
}: CountDownOptions) {
  const text = ref('')
  let isFirst = false
  const { left, countDownTo } = useTimeLeft(handleCountdownEnd, { isInSight })

  function startNextCountdown() {
    const now = serverNow()
    isFirst = now < firstDate
    if (!isFirst && now >= secondDate) return endFn?.()
    text.value = isFirst ? firstText : secondText
    countDownTo(isFirst ? firstDate : secondDate)
  }
  function handleCountdownEnd() {
    if (!isFirst) return secondEndFn?.()
    firstEndFn?.()
    if (secondDate) startNextCountdown()
  }
  startNextCountdown()

  const time = computed(() => countdownTime(left.value, showDays))
  return reactive({
    text,
    days: computed(() => String(Math.floor(left.value / 86_400_000)).padStart(2, '0')),
    hours: computed(() => time.value.h),
    minutes: computed(() => time.value.m),
    seconds: computed(() => time.value.s),
  })
}
