/*
 * Tries `isName` with rare and astral Chinese characters, and with one character too many.
 */
import { expect, test } from 'vitest'
import { isName } from './validators'

test.each(['龙阳路自提点', '龚㛃', '𠮷野', '阿依古丽·买买提', 'Li_9'])('%s is a name', (text) =>
  expect(isName(text)).toBe(true),
)
test.each(['', '小 桃', '小-桃', '桃'.repeat(21)])('%o is no valid name', (text) => expect(isName(text)).toBe(false))
