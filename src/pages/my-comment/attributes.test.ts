/*
 * Checks that days are rounded down: 23:59:59 hours count as the same day, and 47 hours as one
 * day.
 */
import { expect, test } from 'vitest'
import { followUpText } from './attributes'

test.each([
  ['2026-03-01 10:00:00', '2026-03-02 09:59:59', '当天追评'],
  ['2026-03-01 10:00:00', '2026-03-03 09:00:00', '1天后追评'],
])('a follow-up review shows how many whole days later it was added: %s, %s', (created, added, text) =>
  expect(followUpText(created, added)).toBe(text),
)
