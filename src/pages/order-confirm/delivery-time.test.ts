/*
 * Passes the days through `availableDaysOf` and then `chosenOrFirstTime`, as a checkout with an
 * earlier choice would, and compares the resulting day and start.
 */
import { expect, test } from 'vitest'
import { availableDaysOf, chosenOrFirstTime } from './delivery-time'

const hours = ['08:00', '10:00'].map((beginTime) => ({ beginTime }))
/**
 * The first day has no slots and is dropped, so a choice whose day is missing falls back to May 2,
 * not May 1.
 */
const days = [
  { estimateDate: '2026-05-01', estimateTimeList: [] },
  { estimateDate: '2026-05-02', estimateTimeList: hours },
  { estimateDate: '2026-05-03', estimateTimeList: hours },
]

// Date and time are compared without midnight and seconds, but the result takes the list's own
// spelling: `10:00:00` becomes `10:00`.
test.each([
  ['nothing', {}, '2026-05-02 08:00'],
  [
    'a day with its midnight',
    { estimateDate: '2026-05-03 00:00:00', estimateStartTime: '10:00:00' },
    '2026-05-03 10:00',
  ],
  ['an hour that has gone', { estimateDate: '2026-05-03', estimateStartTime: '06:00' }, '2026-05-03 08:00'],
  ['a day that has gone', { estimateDate: '2026-04-30', estimateStartTime: '10:00' }, '2026-05-02 08:00'],
])('the checkout chooses an available delivery time if the earlier choice was %s', (_, earlierChoice, chosen) => {
  const { estimateDate, estimateStartTime, estimateEndTime } = chosenOrFirstTime(
    availableDaysOf({ estimateDateTimeList: days }),
    earlierChoice,
  )
  expect(`${estimateDate} ${estimateStartTime}`).toBe(chosen)
  expect(estimateEndTime).toBe('') // without an empty text, the server would keep the end of the previous time slot
})
