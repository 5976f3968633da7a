/*
 * Tests the progress towards an equity card and the ways in which its term is given.
 */
import { expect, test } from 'vitest'
import { serverNow } from '@/utils/server-clock'
import { daysText, expiryTimeOf, cardProgressOf } from './terms'

const card = { id: 1, no: 'card', name: '', backgroundUrl: '', receiveType: 3 }

// With 99.99 of 100 reached, the difference is rounded to 0.01, which floating-point subtraction
// alone wouldn't give. With 250 of 200, the percentage and `capped` stop at the target.
test.each([
  [100, 30, { percentage: 30, missing: 70, isReached: false }],
  [100, 99.99, { missing: 0.01, isReached: false }],
  [200, 250, { percentage: 100, capped: 200, isReached: true }],
  [100, 120, { percentage: 100, capped: 100, reached: 120, isReached: true }],
])(
  'the right progress is shown towards an equity card that needs %s, with %s reached',
  (receiveValue, reached, expected) => {
    expect(cardProgressOf({ ...card, receiveValue }, reached)).toMatchObject(expected)
  },
)

test('an equity card’s term is shown in days, and counts from now if the card has no end date yet', () => {
  expect([45.5 * 86_400_000, 0, undefined].map(daysText)).toEqual(['45.5天', undefined, undefined])
  const expirationTime = Date.UTC(2027, 0, 31)
  // The end date wins over the duration if both are set.
  expect(expiryTimeOf({ ...card, expirationTime, expirationTimeLong: 1000 })).toBe(expirationTime)
  // The clock runs on between the two calls, so the check leaves 10 seconds of room: 86,400,000 −
  // 86,390,000 ms.
  expect(expiryTimeOf({ ...card, expirationTimeLong: 86_400_000 })! - serverNow()).toBeGreaterThan(86_390_000)
  expect(expiryTimeOf(card)).toBeUndefined()
})
