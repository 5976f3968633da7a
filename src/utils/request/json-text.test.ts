import { expect, test } from 'vitest'
import { listIn, recordIn } from './json-text'

test('records and lists within a text are normalised like a response', () => {
  expect(recordIn('{"items":[{"itemAmount":"12.50","name":"7"}],"mobile":null}')).toEqual({
    items: [{ itemAmount: 12.5, name: '7' }],
  })
  expect(listIn('[{"likeCount":"3","id":0},"8"]')).toEqual([{ likeCount: 3 }, '8'])
  expect(listIn(['/a.png'] as never)).toEqual(['/a.png'])
})

test.each([undefined, null, '', 'null', '{"name":', '"红"', '77', 'iPhone 6'])(
  '%j contains neither a record nor a list',
  (text) => {
    expect([recordIn(text), listIn(text)]).toEqual([undefined, []])
  },
)

test('a list is no record, and a record no list', () => {
  expect([recordIn('[1]'), listIn('{"length":1}')]).toEqual([undefined, []])
})
