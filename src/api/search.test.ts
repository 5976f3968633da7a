/*
 * Checks the keyword and page number that `searchList` hands to `minRequest.get`, which is
 * replaced here.
 */
import { expect, test, vi } from 'vitest'
import { searchList } from './search'

const get = vi.hoisted(() => vi.fn<(url: string, data: object) => void>())
vi.mock('@/utils/request/min-request', () => ({ minRequest: { get } }))

// In "50%ab", `%ab` looks like an escape but isn't valid UTF-8, so `decodeURIComponent` throws and
// the text stays.
test.each([
  ['%E8%BF%9E%E8%A1%A3%E8%A3%99', '连衣裙'],
  ['连衣裙', '连衣裙'],
  ['50%', '50%'],
  ['%E6%A3%89 50%', '棉 50%'],
  ['100%棉', '100%棉'],
  ['50%ab', '50%ab'],
  ['50%25', '50%'],
  [undefined, ''],
])('a search for %j sends the keyword %j', (keyword, expected) => {
  // No await is needed, since `get` is called before `searchList` returns.
  void searchList({ keyword })
  expect(get.mock.lastCall?.[1]).toHaveProperty('keyword', expected)
})

test.each([
  [
    { pageNo: 2, pageNum: 1 },
    { pageNo: 2, pageNum: 2 },
  ],
  [{ pageNum: 3 }, { pageNum: 3 }],
])('a search with the page %j sends %j', (query, expected) => {
  void searchList(query)
  expect(get.mock.lastCall?.[1]).toMatchObject(expected)
})
