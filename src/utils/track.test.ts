/*
 * Checks which fields `userBehaviorTrackAjax` puts into a report, by reading the last call of a
 * mocked `send`.
 */
import { expect, test, vi } from 'vitest'

/**
 * Each call is rejected, so the tests also run through the handling of a failed report.
 */
const send = vi.hoisted(() => vi.fn(() => Promise.reject(new Error('offline'))))
vi.mock('@/kit/http', () => ({ send }))

const { globalData } = await import('./global-data')
const { minCache } = await import('./min-cache')
const { userBehaviorTrackAjax } = await import('./track')
const lastReport = () => (send.mock.lastCall as unknown as [{ data: Record<string, unknown> }])[0]

test('a tracking report contains the page and the device’s id, but never the login’s token', () => {
  minCache.set('ut', 'token')
  minCache.set('position', { provinceCode: 310000, provinceName: '上海市' })
  globalData.locationUrl = { locationUrlFrom: '/a', locationUrlTo: '/b', routerName: 'B' }
  // The event's own `gu` must lose against the device's id, which is set after the event's fields.
  userBehaviorTrackAjax({ ev: 'login', ut: 'token', gu: 'forged' })
  expect(lastReport().data).toMatchObject({ ev: 'login', pp: '/a', cp: '/b', pn: 'B', province_code: 310000, kw: '' })
  expect(lastReport().data.gu).toBe(globalData.systemInfo.deviceId)
  expect(JSON.stringify(lastReport())).not.toContain('token')
})

// An `x` of 0 doesn't count as a tap.
test.each([
  [{ x: 120, y: 40 }, 'click_page'],
  [{ x: 0 }, 'load_page'],
  [{ x: 0, ev: 'search' }, 'search'],
])('%o is reported as %s', async (event, ev) => {
  userBehaviorTrackAjax(event)
  // A tap's report is sent only after `nextFrame`, so it may not be there yet.
  await vi.waitFor(() => expect(lastReport().data.ev).toBe(ev))
})
