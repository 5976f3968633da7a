/*
 * Checks how JSON texts are read: corrected if they hold the wanted kind of content, otherwise
 * undefined or an empty list.
 */
import { expect, test } from 'vitest'
import { parseList, parseRecord } from './json-text'

test('records and lists within a text are normalised like a response', () => {
  expect(parseRecord('{"items":[{"itemAmount":"12.50","name":"7"}],"mobile":null}')).toEqual({
    items: [{ itemAmount: 12.5, name: '7' }],
  })
  // The id 0 names no record and goes. "8" stands in the list without a field name that would mark
  // it as a number, so it stays a text.
  expect(parseList('[{"likeCount":"3","id":0},"8"]')).toEqual([{ likeCount: 3 }, '8'])
  // What arrives as a list instead of a text skips the parsing and comes back as it is.
  expect(parseList(['/a.png'] as never)).toEqual(['/a.png'])
})

test.each([undefined, null, '', 'null', '{"name":', '"红"', '77', 'iPhone 6'])(
  '%j contains neither a record nor a list',
  (text) => {
    expect([parseRecord(text), parseList(text)]).toEqual([undefined, []])
  },
)

test('a list is no record, and a record no list', () => {
  expect([parseRecord('[1]'), parseList('{"length":1}')]).toEqual([undefined, []])
})
