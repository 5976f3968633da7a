export const minute = 60_000
export const hour = 60 * minute
export const day = 24 * hour

let shift = 0

/** The shop's time, which the operator can move. */
export const now = () => Date.now() + shift

export function moveClock(ms: number) {
  shift += ms
}

export function resetClock() {
  shift = 0
}

/** Shanghai has no summer time. */
const shopOffset = 8 * hour

/** "YYYY-MM-DD HH:mm:ss" by the shop's clock, as all services write times. */
export const timeText = (time = now()) => new Date(time + shopOffset).toISOString().slice(0, 19).replace('T', ' ')

export const startOfDay = (time = now()) => Math.floor((time + shopOffset) / day) * day - shopOffset

/** The span of so many days that holds this moment: one follows the other. */
export function spanOf(days: number) {
  const length = days * day
  const startTime = Math.floor((now() + shopOffset) / length) * length - shopOffset
  return { startTime, endTime: startTime + length }
}
