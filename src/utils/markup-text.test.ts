/*
 * Checks that paragraphs become lines, inline tags vanish and a number is accepted.
 */
import { expect, test } from 'vitest'
import { textOfMarkup } from './markup-text'

test.each<[unknown, string]>([
  ['<p>满99包邮</p><p>全国<b>顺丰</b></p>', '满99包邮\n全国顺丰'],
  [2026, '2026'],
])('the announcement %s is shown as text', (markup, text) => expect(textOfMarkup(markup as string)).toBe(text))
