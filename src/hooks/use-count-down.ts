import { computed, reactive, ref, watch, type Ref } from 'vue'
import { countdownTime } from '@/utils/countdown-time'
import { serverNow } from '@/utils/server-clock'
import { useAlarm } from './use-alarm'

interface TimeLeftOptions {
  /** In ms: a step that has begun counts whole, so that 0 is the end itself. */
  step?: number
  /** Out of sight only the end counts. */
  isInSight?: Readonly<Ref<boolean>>
}

/** The ms until a moment of the server, read from its clock at each step. */
export function useTimeLeft(onEnd?: () => void, { step = 1000, isInSight }: TimeLeftOptions = {}) {
  const left = ref(0)
  let end = NaN
  let isOn = false
  const alarm = useAlarm(() => {
    if (serverNow() < end) return show()
    left.value = 0
    isOn = false
    onEnd?.()
  })

  function show() {
    left.value = Math.max(Math.ceil((end - serverNow()) / step) * step, 0)
    alarm.set(isInSight?.value === false ? end : end - Math.max(left.value - step, 0))
  }
  watch(
    () => isInSight?.value,
    () => isOn && show(),
  )

  return {
    left: left as Readonly<Ref<number>>,
    /** One that has passed ends at once. */
    countTo(moment: number) {
      end = moment
      isOn = true
      show()
    },
    stop() {
      isOn = false
      alarm.set()
    },
  }
}

interface CountDownOptions {
  /** Times in ms: first the way to a start, then the way to an end. */
  firstDate?: number
  secondDate?: number
  firstText?: string
  secondText?: string
  /** Whether `hours` leaves out what `days` shows. */
  showDays?: boolean
  firstEndFn?: () => void
  secondEndFn?: () => void
  /** There was nothing left to count. */
  endFn?: () => void
  isInSight?: Readonly<Ref<boolean>>
}

/** Counts down to a start and then to an end. */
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
  const { left, countTo } = useTimeLeft(follow, { isInSight })

  function begin() {
    const now = serverNow()
    isFirst = now < firstDate
    if (!isFirst && now >= secondDate) return endFn?.()
    text.value = isFirst ? firstText : secondText
    countTo(isFirst ? firstDate : secondDate)
  }
  function follow() {
    if (!isFirst) return secondEndFn?.()
    firstEndFn?.()
    if (secondDate) begin()
  }
  begin()

  const time = computed(() => countdownTime(left.value, showDays))
  return reactive({
    text,
    days: computed(() => String(Math.floor(left.value / 86_400_000)).padStart(2, '0')),
    hours: computed(() => time.value.h),
    minutes: computed(() => time.value.m),
    seconds: computed(() => time.value.s),
  })
}
