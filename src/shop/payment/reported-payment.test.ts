/*
 * Checks with a fake clock how long a reported payment blocks its order, and that a newer report
 * starts this time anew.
 */
import { expect, test, vi } from 'vitest'
import { reportedPaidOrderCode, rememberReportedPayment } from './reported-payment'

test('an order can be paid again half a minute after the payment app last reported its payment', () => {
  vi.useFakeTimers()
  rememberReportedPayment('1')
  vi.advanceTimersByTime(20_000)
  rememberReportedPayment('2')
  // Now 49 s after the first report. Its timer would have cleared the code at 30 s if the second
  // report hadn't cancelled it.
  vi.advanceTimersByTime(29_000)
  expect(reportedPaidOrderCode.value).toBe('2')
  vi.advanceTimersByTime(1000)
  expect(reportedPaidOrderCode.value).toBeUndefined()
})
