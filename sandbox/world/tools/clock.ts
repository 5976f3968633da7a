export const minute = 60_000
export const hour = 60 * minute
export const day = 24 * hour

/** When the shop's time begins, in place of the real one: units meet the same flash sales whenever they run. */
const start = Date.parse(process.env.SANDBOX_TIME ?? '')
const firstShift = () => (start ? start - Date.now() : 0)
let shift = firstShift()
/** Those that phones may go by: their own clock, or the time that their last answer told. */
const shifts = new Set([0, shift])

/** The shop's time, which the operator can move. */
export const now = () => Date.now() + shift

export function moveClock(ms: number) {
  shift += ms
  shifts.add(shift)
}

/** Whether a phone has written this time within so many milliseconds, however the clock was moved meanwhile. */
export const isRecent = (time: number, span: number) =>
  [...shifts].some((shift) => Math.abs(Date.now() + shift - time) <= span)

export function resetClock() {
  shift = firstShift()
}

/** Shanghai has no summer time. */
const shopOffset = 8 * hour

/** "YYYY-MM-DD HH:mm:ss" by the shop's clock, as all services write times. */
export const timeText = (time = now()) => new Date(time + shopOffset).toISOString().slice(0, 19).replace('T', ' ')

export const startOfDay = (time = now()) => Math.floor((time + shopOffset) / day) * day - shopOffset

/** What ends with a day can be used on it, too. */
export const endOfDay = (daysAhead = 0) => startOfDay() + (daysAhead + 1) * day - 1000

/** The span of so many days that holds this moment: one follows the other. */
export function spanOf(days: number) {
  const length = days * day
  const startTime = Math.floor((now() + shopOffset) / length) * length - shopOffset
  return { startTime, endTime: startTime + length }
}
