/*
 * Pins down the texts that shoppers see for values from the server. A table runs the display
 * filters by name, mostly at the limits where a text changes, and the other tests cover how server
 * times are read and formatted. The expected times assume a shop that is 8 hours ahead of UTC, so
 * 04:00 UTC is noon.
 */
import { expect, test } from 'vitest'
import { displayFilters } from './filters'
import { formatTime, parseServerTime, formatServerTime } from './server-time'

test.each([
  ['tel', ['13812345678'], '138****5678'],
  ['tel', ['1234567'], '123****4567'],
  ['tel', ['12345'], '12345'],
  ['name', ['王五'], '王*'],
  ['name', ['王小五'], '王*五'],
  ['name', ['欧阳小五'], '欧**五'],
  ['name', ['王'], '王'],
  ['currency', [1234567.891], '1,234,567.89'],
  ['currency', [-1234.5, '¥', 1], '-¥1,234.5'],
  ['currency', [1.005], '1.01'],
  ['currency', ['0.00'], '0'],
  ['currency', ['面议'], '面议'],
  ['currency', [undefined], '--'],
  ['currency', [1234.5, '', 0], '1,235'],
  ['sale', [10000], 10000],
  ['sale', [10001], '1万+'],
  ['sale', [0], '0'],
  ['comment', [0], '暂无评论'],
  ['comment', [100], 100],
  ['comment', [101], '100+评论'],
  ['comment', [200], '100+评论'],
  ['comment', [10000], '5000+评论'],
  ['comment', [20000], '2万+评论'],
  ['comment', ['1.2万'], '1.2万'],
  ['distance', [999.9], '999m'],
  ['distance', [0.5, 'km'], '500m'],
  ['distance', [2000], '2.0km'],
  ['distance', ['1.2公里', 'km'], '1.2公里'],
  ['distance', [undefined], ''],
  ['star', ['2024-01-20'], '水瓶座'],
  ['star', ['2024-01-19'], '魔羯座'],
  ['star', ['2024-12-25'], '魔羯座'],
  ['star', [''], ''],
  ['serviceTime', ['2024-05-01 12:05:00'], '2024年05月01日 下午 12:05'],
  ['parseTime', [''], ''],
  ['parseTime', ['2024-05-01 23:30:00'], '2024-05-01'],
] as const)('%s of %j is %s', (name, args, text) => {
  // `toBe` also compares types, so a `sale` of 10000 must stay a number, while 0 becomes the text
  // "0".
  expect((displayFilters[name] as (...args: unknown[]) => unknown)(...args)).toBe(text)
})

test('server times are read and written in the shop’s time zone', () => {
  const noon = Date.UTC(2024, 4, 1, 4)
  // The first two texts have no time zone and count as shop time. Of the time span, only the start
  // is read. The last text names UTC itself.
  const texts = ['2024-05-01 12:00:00', '2024/5/1 12:00', '2024-05-01 12:00-14:00', '2024-05-01T04:00:00Z']
  for (const text of [...texts, String(noon)]) expect(parseServerTime(text)).toBe(noon)
  // Times before 1970 are negative, and early ones have fewer digits than those of today. Both
  // must still be read as milliseconds.
  for (const born of [-362_649_600_000, 79_977_600_000]) expect(parseServerTime(String(born))).toBe(born)
  expect(formatTime(noon, 'M[月]DD[日] HH:mm')).toBe('5月01日 12:00')
  expect(formatTime('soon')).toBe('')
})

test('dates and milliseconds from the server are formatted, and other texts are shown unchanged', () => {
  const noon = Date.UTC(2024, 4, 1, 4)
  for (const time of [noon, String(noon), '2024-05-01 12:00:00', '2024-05-01'])
    expect(formatServerTime(time, 'YYYY-MM-DD')).toBe('2024-05-01')
  // "20240501" consists of digits only, but must not be taken for milliseconds.
  for (const text of ['5月1日中午', '2024-05', '20240501'])
    expect([formatServerTime(text), formatServerTime(text, 'YYYY-MM-DD')]).toEqual([text, text])
  for (const none of [undefined, 0]) expect(formatServerTime(none)).toBe('')
})
