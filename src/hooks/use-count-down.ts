import { reactive, watch, type Ref } from 'vue'
import { useTicker } from './use-ticker'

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
  /** Out of sight only the end counts. */
  isInSight?: Readonly<Ref<boolean>>
}

const padded = (value: number) => (value < 10 ? `0${value}` : value)

/** Seconds as the days, hours, minutes and seconds of a countdown. */
export function countDownParts(seconds: number, showDays = false) {
  const days = Math.floor(seconds / 86400)
  const hours = Math.floor(seconds / 3600)
  return {
    days: padded(days),
    hours: padded(showDays ? hours % 24 : hours),
    minutes: padded(Math.floor(seconds / 60) % 60),
    seconds: padded(seconds % 60),
  }
}

/** Counts down to a start and then to an end, by the clock. */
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
  const state = reactive<ReturnType<typeof countDownParts> & { text: string }>({
    days: 0,
    hours: 0,
    minutes: 0,
    seconds: 0,
    text: '',
  })
  let isFirst = false
  /** 0 while nothing counts. */
  let endsAt = 0
  const ticker = useTicker(1000, tick)

  function begin() {
    const now = Date.now()
    isFirst = now < firstDate - 1000
    if (!isFirst && now >= secondDate) return endFn?.()
    state.text = isFirst ? firstText : secondText
    // In whole seconds from now, so that a tick that comes a little late doesn't skip one.
    const seconds = Math.floor(((isFirst ? firstDate : secondDate) - now) / 1000)
    endsAt = now + seconds * 1000
    Object.assign(state, countDownParts(seconds, showDays))
    ticker.start()
  }

  function tick() {
    const seconds = Math.round((endsAt - Date.now()) / 1000)
    if (seconds > 0 && isInSight?.value === false) return
    Object.assign(state, countDownParts(Math.max(seconds, 0), showDays))
    if (seconds > 0) return
    ticker.stop()
    endsAt = 0
    if (!isFirst) return secondEndFn?.()
    firstEndFn?.()
    if (secondDate) begin()
  }

  begin()
  watch(
    () => isInSight?.value,
    () => endsAt && tick(),
  )
  return state
}
