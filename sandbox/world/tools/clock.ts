export const minute = 60_000
export const hour = 60 * minute
export const day = 24 * hour

/**
 * Time at which the sandbox's clock starts, in place of the real time. Unit tests set it, so that they always find the
 * same flash sales.
 */
const start = Date.parse(process.env.SANDBOX_TIME ?? '')
const firstShift = () => (start ? start - Date.now() : 0)
let shift = firstShift()
/**
 * Differences to the real time that a phone may have, in ms. 0 is the phone's own clock, the others are times that the
 * sandbox has sent.
 */
const shifts = new Set([0, shift])

/** Returns the shop's time. The operator can move the clock. */
export const now = () => Date.now() + shift

export function moveClock(ms: number) {
  shift += ms
  shifts.add(shift)
}

/** Whether a phone has written this time within `span` ms. The clock may have been moved since. */
export const isRecent = (time: number, span: number) =>
  [...shifts].some((shift) => Math.abs(Date.now() + shift - time) <= span)

export function resetClock() {
  shift = firstShift()
}

/** Difference between Shanghai's time and UTC. It is the same all year, since China has no summer time. */
const shopOffset = 8 * hour

/** Returns a time in Shanghai as "YYYY-MM-DD HH:mm:ss", the format of all services. */
export const timeText = (time = now()) => new Date(time + shopOffset).toISOString().slice(0, 19).replace('T', ' ')

export const startOfDay = (time = now()) => Math.floor((time + shopOffset) / day) * day - shopOffset

/** Returns the last second of a day. Offers end then, so that they can still be used on their last day. */
export const endOfDay = (daysAhead = 0) => startOfDay() + (daysAhead + 1) * day - 1000

/**
 * Returns the current period of `days` days. The next period begins when this one ends, so an offer with such a period
 * is always running.
 */
export function spanOf(days: number) {
  const length = days * day
  const startTime = Math.floor((now() + shopOffset) / length) * length - shopOffset
  return { startTime, endTime: startTime + length }
}
