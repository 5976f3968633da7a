export const minute = 60_000
export const hour = 60 * minute
export const day = 24 * hour

/**
 * Time at which the sandbox's clock starts, in place of the real time. Unit tests set it, so that they always find the
 * same flash sales.
 */
const start = Date.parse(process.env.SANDBOX_TIME ?? '')
const initialShift = () => (start ? start - Date.now() : 0)
let shift = initialShift()
/**
 * Differences in ms that the sandbox's clock has had from the real time. A phone may still go by an earlier difference,
 * or by its own clock, whose difference is 0.
 */
const shifts = new Set([0, shift])

/** Returns the shop's time. The clock can be moved on the operator page (`/sandbox/`). */
export const now = () => Date.now() + shift

export function moveClock(ms: number) {
  shift += ms
  shifts.add(shift)
}

/**
 * Whether a time that a phone has sent differs from now by at most `span` ms. Moving the sandbox's clock makes no
 * difference.
 */
export const isCloseToNow = (time: number, span: number) =>
  [...shifts].some((shift) => Math.abs(Date.now() + shift - time) <= span)

export function resetClock() {
  shift = initialShift()
}

/** Difference between Shanghai's time and UTC. It is the same all year, since China has no summer time. */
const shopOffset = 8 * hour

/** Returns a time in Shanghai as "YYYY-MM-DD HH:mm:ss", the usual format of the services. */
export const timeText = (time = now()) => new Date(time + shopOffset).toISOString().slice(0, 19).replace('T', ' ')

export const startOfDay = (time = now()) => Math.floor((time + shopOffset) / day) * day - shopOffset

/**
 * Returns the last second of today, or of the day `daysAhead` days later. Offers end at this time, so that they can
 * still be used on their last day.
 */
export const endOfDay = (daysAhead = 0) => startOfDay() + (daysAhead + 1) * day - 1000

/**
 * Returns the current period of `days` days. The next period begins when this one ends, so an offer with such a period
 * is always running.
 */
export function currentPeriodOfDays(days: number) {
  const length = days * day
  const startTime = Math.floor((now() + shopOffset) / length) * length - shopOffset
  return { startTime, endTime: startTime + length }
}
