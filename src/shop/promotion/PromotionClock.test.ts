/*
 * Checks that the countdown follows the server's time when the phone's clock is 5 minutes behind,
 * exact or 5 minutes ahead.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { heedServerClock } from '@/utils/server-clock'
import PromotionClock from './PromotionClock.vue'

const now = Date.parse('2024-05-01T02:00:00Z')
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([-5, 0, 5])(
  'on a phone that is %i minutes ahead the same time is left, and it ends once',
  async (minutes) => {
    vi.setSystemTime(now + minutes * 60_000)
    heedServerClock({ date: new Date(now).toUTCString() })
    const clock = mount(PromotionClock, { props: { endTime: now + 60_000 } })
    expect(clock.text()).toBe('00:01:00')
    await vi.advanceTimersByTimeAsync(59_000)
    expect(clock.emitted('end')).toBeUndefined()
    // By now 119 seconds have passed, 59 more than the countdown lasts, so a repeated `end` would
    // be counted.
    await vi.advanceTimersByTimeAsync(60_000)
    expect(clock.emitted('end')).toHaveLength(1)
  },
)
