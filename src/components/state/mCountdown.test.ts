/*
 * Mounts the countdown under fake timers that start at a fixed instant, then moves time and reads
 * the text and the emitted events. `advanceTimersByTimeAsync` runs the ticks that fall due on the
 * way, whereas `setSystemTime` moves the clock alone, as a sleeping phone or a wrong clock does.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { syncWithServerClock } from '@/utils/server-clock'
import mCountdown from './mCountdown.vue'

/**
 * This is 10:00 in the shop's time zone, so '2024-05-01 10:00:30' lies 30 seconds ahead.
 */
const now = Date.parse('2024-05-01T02:00:00Z')
beforeEach(() => void vi.useFakeTimers({ now }))
afterEach(() => void vi.useRealTimers())

const day = 86_400_000
// 90,061,000 ms are a day, an hour, a minute and a second. Without `showDays`, the day counts as
// 24 more hours, hence 25.
test.each([
  [{ endTime: now + 90_061_000 }, '25:01:01'],
  [{ endTime: now + 90_061_000, showDays: true }, '1天01:01:01'],
  [{ endTime: now + 90_061_000, showDays: true, showPlainText: true }, '1天01小时01分01秒'],
  [{ endTime: now + 90_061_000, showPlainText: true }, '25小时01分01秒'],
  [{ endTime: now + 1500, showMillisecond: true }, '00:00:01.5'],
  [{ endTime: String(now + 100 * day) }, '2400:00:00'],
  // Server times are in the shop's time zone, eight hours ahead of UTC.
  [{ endTime: '2024-05-01 10:00:30' }, '00:00:30'],
  [{ endTime: '2024-05-01T02:00:30Z' }, '00:00:30'],
  [{ endTime: '很快' }, '--:--:--'],
])('%o shows %s', (props, text) => {
  expect(mount(mCountdown, { props }).text()).toBe(text)
})

test('the countdown is right after the phone has slept, and ends once', async () => {
  const countdown = mount(mCountdown, { props: { endTime: now + 3_600_000 } })
  // Leaves 100 seconds without running a tick. The next tick, a second later, has to read 99
  // seconds from the clock, where a mere count of ticks would still be near an hour.
  vi.setSystemTime(now + 3_500_000)
  await vi.advanceTimersByTimeAsync(1000)
  expect(countdown.text()).toBe('00:01:39')
  await vi.advanceTimersByTimeAsync(200_000)
  expect(countdown.text()).toBe('00:00:00')
  expect(countdown.emitted('onEnd')).toHaveLength(1)
})

test.each([-5, 0, 5])(
  'the countdown is right on a phone whose clock is %i minutes ahead, and ends once',
  async (ahead) => {
    vi.setSystemTime(now + ahead * 60_000)
    syncWithServerClock({ date: new Date(now).toUTCString() })
    const clocks = ['2024-05-01 10:01:00', now + 60_000].map((endTime) => mount(mCountdown, { props: { endTime } }))
    for (const clock of clocks) expect(clock.text()).toBe('00:01:00')
    await vi.advanceTimersByTimeAsync(59_900)
    for (const clock of clocks) expect(clock.emitted('onEnd')).toBeUndefined()
    await vi.advanceTimersByTimeAsync(60_000)
    for (const clock of clocks) expect(clock.emitted('onEnd')).toHaveLength(1)
    // The synchronised time isn't part of a mounted countdown, so it is set right again for the
    // tests that follow.
    vi.setSystemTime(now)
    syncWithServerClock({ date: new Date(now).toUTCString() })
  },
)

test('ticks that come a little late skip no second', async () => {
  const countdown = mount(mCountdown, { props: { endTime: now + 9_995 } })
  const shown = [countdown.text()]
  for (let tick = 1; tick < 5; tick++) {
    // Each tick comes 20 ms later than the one before, which leaves 9995, 8975, 7955, 6935 and
    // 5915 ms. Cutting off the fraction would show 09 at the start instead of 10.
    vi.setSystemTime(now + tick * 1000 - 1000 + tick * 20)
    await vi.advanceTimersByTimeAsync(1000)
    shown.push(countdown.text())
  }
  expect(shown.map((text) => text.slice(-2))).toEqual(['10', '09', '08', '07', '06'])
})

test('paused, it stands still and goes on from there', async () => {
  const countdown = mount(mCountdown, { props: { endTime: now + 10_000 } })
  await vi.advanceTimersByTimeAsync(2000)
  await countdown.setProps({ paused: true })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(countdown.text()).toBe('00:00:08')
  await countdown.setProps({ paused: false })
  await vi.advanceTimersByTimeAsync(3000)
  expect(countdown.text()).toBe('00:00:05')
  // Both events carry the ms left at the pause, 10,000 − 2000. The minute spent paused doesn't
  // count.
  expect(countdown.emitted('onPaused')).toEqual([[8000]])
  expect(countdown.emitted('onRestart')).toEqual([[8000]])
})

test.each([
  ['emits `onEnd` once', now - 1, 1],
  ['never emits `onEnd` if the end time can’t be read', '很快', undefined],
])('after several pauses, the countdown %s', async (_, endTime, times) => {
  const countdown = mount(mCountdown, { props: { endTime, paused: true } })
  // Resumes, pauses and resumes again, so an end time that has already passed gets two chances to
  // emit `onEnd`.
  for (const paused of [false, true, false]) {
    await countdown.setProps({ paused })
    await vi.advanceTimersByTimeAsync(5000)
  }
  expect(countdown.emitted('onEnd')?.length).toBe(times)
})

test('v-model receives the days separately from the hours', () => {
  const countdown = mount(mCountdown, { props: { endTime: now + 90_061_000 } })
  // The text of the same countdown reads 25 hours, but the model splits off the day. Its values
  // are texts, and the day isn't padded.
  expect(countdown.emitted('update:modelValue')).toEqual([[{ d: '1', h: '01', m: '01', s: '01', ms: '0' }]])
})

test('a countdown without an end time starts when it gets one', async () => {
  const countdown = mount(mCountdown, { props: { endTime: null as string | null } })
  await vi.advanceTimersByTimeAsync(5000)
  expect(countdown.emitted('onEnd')).toBeUndefined()
  // Five seconds have passed by now, so it is 10:00:05 and three seconds are left.
  await countdown.setProps({ endTime: '2024-05-01 10:00:08' })
  expect(countdown.text()).toBe('00:00:03')
  await vi.advanceTimersByTimeAsync(5000)
  expect(countdown.emitted('onEnd')).toHaveLength(1)
})
