/*
 * Feeds JSON texts to `dropNulls` and parses the large results again, so that a comma too many or
 * too few fails as well.
 */
import { expect, test } from 'vitest'
import { dropNulls } from './drop-nulls'

test('null fields go, wherever they stand; an empty answer, lists and texts stay as they are', () => {
  // The title imitates null fields, but its quotes are escaped in the JSON, and the backslash
  // before them keeps the patterns from matching.
  const answer = {
    message: null,
    code: null,
    data: {
      list: null,
      title: 'a, "b": null, {"c":null}',
      line: { first: null, second: null },
      rows: [null, { price: null, num: 1, tip: null }],
    },
    msg: null,
  }
  const known = { code: null, data: { title: answer.data.title, line: {}, rows: [null, { num: 1 }] } }
  expect(JSON.parse(dropNulls(JSON.stringify(answer)))).toStrictEqual(known)
  expect(JSON.parse(dropNulls(JSON.stringify(answer, null, 2)))).toStrictEqual(known)
  expect(dropNulls('{"message":null,"code":"0","data":null}')).toBe('{"code":"0","data":null}')
})
