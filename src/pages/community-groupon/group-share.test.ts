/*
 * Checks the rules for sharing a neighbours' purchase: whether the captain's station is left out,
 * who may open a group, and which time the poster shows. The first two depend only on their
 * arguments, the poster also on the clock, which its test therefore sets.
 */
import { expect, test, vi } from 'vitest'
import type { CaptainInfo } from '@/api/captain'
import type { HermesInfo } from '@/api/groupon'
import { canOpenCaptainGroup, isOwnStationLeftOut, posterTextsOf } from './group-share'

const createCaptain = (selfStation: object | null, isAvailable = 1) => ({ selfStation, isAvailable }) as CaptainInfo

// The id '7' matches the station's 7, so ids are compared regardless of their type. A missing or
// empty list leaves nobody out, and neither does a station that is closed or missing.
test.each([
  ['takes part', { orgId: 7, isAvailable: 1 }, ['7', 8], false],
  ['has no part in it', { orgId: 7, isAvailable: 1 }, [8], true],
  ['doesn’t matter where all take part', { orgId: 7, isAvailable: 1 }, undefined, false],
  ['isn’t named where no station is', { orgId: 7, isAvailable: 1 }, [], false],
  ['is closed', { orgId: 7, isAvailable: 0 }, [8], false],
  ['is missing', null, [8], false],
])(
  'a captain learns whether a purchase leaves out their own station: a station that %s',
  (_, station, stationIds, isLeftOut) => {
    expect(isOwnStationLeftOut(createCaptain(station), stationIds)).toBe(isLeftOut)
  },
)

test('only active captains can open a group, and only in a purchase with a common target', () => {
  // The common target needs this switch on and `orderDistribution` at 0 or missing.
  const activity = { distributionRuleSwitch: 1 } as HermesInfo
  for (const orderDistribution of [0, undefined])
    expect(canOpenCaptainGroup({ ...activity, orderDistribution }, createCaptain(null))).toBe(true)
  expect(canOpenCaptainGroup(activity, createCaptain(null, 0))).toBe(false)
  expect(canOpenCaptainGroup(activity)).toBe(false)
  // The captain is active here, so `orderDistribution` alone causes the refusal.
  expect(canOpenCaptainGroup({ ...activity, orderDistribution: 1 }, createCaptain(null))).toBe(false)
})

test('a group’s poster shows when a delivery purchase starts, and otherwise the time left', () => {
  vi.setSystemTime('2026-05-01T10:00:00+08:00')
  const endTime = Date.parse('2026-05-03T13:04:05+08:00')
  const activity = { title: '水果', subType: 2902, subTypeStr: '快递团', endTimeLong: endTime } as HermesInfo
  // From 10:00:00 on May 1 to 13:04:05 on May 3 there are 2 days, 3 hours, 4 minutes and 5
  // seconds.
  const timeLeft = { groupEndTime: ['02', '03', '04', '05'] }
  expect(posterTextsOf({ ...activity, startTime: '2026-05-01 20:00:00' })).toMatchObject({
    groupStartTime: '05月01日 20:00 开团',
  })
  expect(posterTextsOf({ ...activity, startTime: '2026-05-01 08:00:00' })).toMatchObject(timeLeft)
  // A pickup purchase shows the time left even though it starts ten hours later.
  expect(posterTextsOf({ ...activity, subType: 2901, startTime: '2026-05-01 20:00:00' })).toMatchObject(timeLeft)
  // At the very end no time is left, and the poster gets the number 0 four times instead of padded
  // strings.
  vi.setSystemTime(endTime)
  expect(posterTextsOf({ ...activity, startTime: '2026-05-01 08:00:00' })).toMatchObject({ groupEndTime: [0, 0, 0, 0] })
  // Gives the real clock back, since the set time would otherwise outlast this test.
  vi.useRealTimers()
})
