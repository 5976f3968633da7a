/*
 * Runs the countdown block on a fake clock and checks its text, its events and how often it
 * reloads the page around it. Times are given relative to the current fake time, so a test has to
 * set the clock before it builds a time range. `letSecondsPass` then moves clock and timers
 * together, while `vi.setSystemTime` moves the clock alone, as if the phone had slept.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { reloadPageKey } from '@/shop/block/page-data'
import { syncWithServerClock } from '@/utils/server-clock'
import { formatTime } from '@/utils/server-time'
import exampleTemplateCountDown from './exampleTemplateCountDown.vue'

/**
 * Provided under `reloadPageKey` in place of the page's own reload, so that the tests can count
 * the calls.
 */
const reload = vi.fn()
beforeEach(() => {
  vi.useFakeTimers()
  reload.mockClear()
})
afterEach(() => void vi.useRealTimers())

/** Returns the time in the given number of seconds, in the server's format. */
const timeAfterSeconds = (seconds: number) => formatTime(Date.now() + seconds * 1000)
const mountCountDown = (timeRange: string[], settings = {}, slots = {}) =>
  mount(exampleTemplateCountDown, {
    props: { templateVariable: { timeRange, copywriting: '开抢', ...settings } },
    slots,
    global: { provide: { [reloadPageKey as symbol]: reload } },
  })
/**
 * Removes all whitespace, so the expected texts don't depend on the layout of the template.
 */
const textOf = (block: ReturnType<typeof mountCountDown>) => block.text().replace(/\s/g, '')
const letSecondsPass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

test('the countdown runs to the start, then to the end, and disappears', async () => {
  // Starts on a whole second, so that no fraction can shift the expected texts by one second.
  vi.setSystemTime(Math.ceil(Date.now() / 1000) * 1000)
  const block = mountCountDown([timeAfterSeconds(60), timeAfterSeconds(3700)])
  expect(textOf(block)).toBe('距开抢开始00:01:00')
  await letSecondsPass(60)
  // 3700 - 60 = 3640 seconds are left until the end, which is 1 hour and 40 seconds.
  expect(textOf(block)).toBe('距开抢结束01:00:40')
  expect(block.emitted()).toHaveProperty('firstFn')
  await letSecondsPass(3640)
  expect(textOf(block)).toBe('')
  expect(block.emitted('secondFn')).toHaveLength(1)
})

// An empty first entry means that there is only an end. 50 hours are shown as 2 days and 2 hours
// with `dimensionStyle: 1`, while 150 hours stay undivided without it.
test.each([
  ['days apart', 50 * 3600, { dimensionStyle: 1 }, '距开抢结束02天02:00:00'],
  ['many hours', 150 * 3600, { showText: false }, '150:00:00'],
  ['over before', -5, {}, ''],
])('the countdown shows the right time: %s', (_, seconds, settings, shown) => {
  vi.setSystemTime(Math.ceil(Date.now() / 1000) * 1000)
  expect(textOf(mountCountDown(['', timeAfterSeconds(seconds)], settings))).toBe(shown)
})

test('a countdown with a template of its own stays at zero when it ends, and runs again for a new time', async () => {
  vi.setSystemTime(Math.ceil(Date.now() / 1000) * 1000)
  const slots = { default: '<template #default="{ minutes, seconds }">{{ minutes }}{{ seconds }}</template>' }
  const block = mountCountDown([timeAfterSeconds(62)], {}, slots)
  expect(textOf(block)).toBe('0102')
  // 28 seconds more than the 62 of the countdown, so it would show if the numbers went below zero.
  await letSecondsPass(90)
  expect(textOf(block)).toBe('0000')
  await block.setProps({ templateVariable: { timeRange: ['', timeAfterSeconds(5)] } })
  expect(textOf(block)).toBe('0005')
})

test('the countdown is right even if the phone’s clock is ten minutes fast', () => {
  const now = Date.parse('2026-05-01T02:00:00Z')
  // The phone is 600 seconds ahead of the server. By its own clock, the end below would already be
  // 300 seconds past and nothing would be shown.
  vi.setSystemTime(now + 600_000)
  syncWithServerClock({ date: new Date(now).toUTCString() })
  expect(textOf(mountCountDown(['', formatTime(now + 300_000)]))).toBe('距开抢结束00:05:00')
  // Brings both clocks together again, so that the difference doesn't carry over to the following
  // tests.
  vi.setSystemTime(now)
  syncWithServerClock({ date: new Date(now).toUTCString() })
})

test('the end of a countdown reloads its page only once', async () => {
  vi.setSystemTime(Math.ceil(Date.now() / 1000) * 1000)
  const block = mountCountDown(['', timeAfterSeconds(5)])
  await letSecondsPass(4)
  expect(reload).not.toHaveBeenCalled()
  await letSecondsPass(90)
  expect(reload).toHaveBeenCalledTimes(1)
  // A new time range counts as a new event, so its end may reload the page once more.
  await block.setProps({ templateVariable: { timeRange: ['', timeAfterSeconds(600)] } })
  await letSecondsPass(601)
  expect(reload).toHaveBeenCalledTimes(2)
})

test('the page reloads once if the phone has slept through the event, but not for an event that was over before', async () => {
  // Both of its times are past when it is mounted, so it must never call `reload`.
  mountCountDown([timeAfterSeconds(-60), timeAfterSeconds(-5)])
  const block = mountCountDown([timeAfterSeconds(60), timeAfterSeconds(120)])
  await letSecondsPass(5)
  expect(reload).not.toHaveBeenCalled()
  // Skips the start and the end of the second countdown without running a timer. The timers notice
  // it only in the next step, and both events together may cause one reload.
  vi.setSystemTime(Date.now() + 600_000)
  await letSecondsPass(90)
  expect(textOf(block)).toBe('')
  expect(reload).toHaveBeenCalledOnce()
})
