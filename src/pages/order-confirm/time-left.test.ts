/*
 * Checks the text and the expiry flag for deadlines around a fixed moment.
 */
import { expect, test } from 'vitest'
import { timeLeftText } from './time-left'

/**
 * The explicit offset keeps the results independent of the machine's time zone.
 */
const now = Date.parse('2026-03-01T08:00:00+08:00')

test.each([
  ['2026-03-02 09:30:00', '您的订单在25小时30分钟内未支付将被取消,请尽快支付', false],
  ['2026-03-01 08:00:30', '您的订单在0小时0分钟内未支付将被取消,请尽快支付', false],
  ['2026-03-01 07:59:59', '您的订单已过期', true],
  [undefined, '您的订单尚未支付，请尽快支付', false],
])('a shopper who leaves the cashier before the deadline %s reads %s', (deadline, text, isOver) =>
  expect(timeLeftText(deadline, now)).toEqual({ text, isOver }),
)
