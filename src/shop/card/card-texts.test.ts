/*
 * Checks the text of `validityTextOf` for each combination of start and end that changes its
 * wording.
 */
import { expect, test } from 'vitest'
import { validityTextOf } from './card-texts'

/**
 * Noon at UTC+8 is 04:00 UTC, so the calendar day is the same in time zones from UTC-4 eastwards.
 */
const [march, december] = ['2026-03-01', '2026-12-31'].map((day) => Date.parse(`${day}T12:00:00+08:00`))

test.each([
  ['has its first day', { createTime: march, expiredTime: december }, '有效期2026/03/01-2026/12/31'],
  ['is good from its binding on', { bindTime: march, expiredTime: december }, '有效期2026/03/01-2026/12/31'],
  ['is nobody’s yet', { expiredTime: december }, '有效期至2026/12/31'],
  ['never expires', { createTime: march }, '永久有效'],
])('a card that %s shows its validity period', (_, card, text) => {
  expect(validityTextOf(card)).toBe(text)
})
