/*
 * Checks message times against a clock fixed in China's time zone, and the reduction of HTML
 * messages to text.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { formatMessageTime } from './format-message-time'
import { plainText } from './plain-text'

// At half past midnight, a message from 23:50 is 40 minutes old but already belongs to yesterday.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-02T00:30:00+08:00') }))
afterEach(() => void vi.useRealTimers())

// The second case lies one day ahead, so its day difference is -1 and it gets no prefix.
test.each([
  ['2026-03-02 00:05:00', '00:05'],
  ['2026-03-03 09:00:00', '09:00'],
  ['2026-03-01 23:50:00', '昨天 23:50'],
  ['2026-02-28 00:01:00', '前天 00:01'],
  ['2026-02-27 23:59:00', '2/27 23:59'],
  ['2025-03-02 08:07:00', '3/2 08:07'],
])('the time of a message from %s is shown as %s', (time, text) => {
  expect(formatMessageTime(time)).toBe(text)
})

test.each([
  ['看<b>这里</b><img src="/a.png" alt="a"><br>谢谢', '看这里[图片]谢谢'],
  ['满&nbsp;100&lt;b&gt; &amp; 5 < 6', '满\u00a0100<b> & 5 < 6'],
  [undefined, ''],
])('a message with the markup %s is shown as the text %s', (markup, text) => {
  expect(plainText(markup)).toBe(text)
})
