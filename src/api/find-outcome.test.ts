/*
 * Tests how lists tell whether a request with a lost response has arrived: by a new row, a missing
 * row or a total. Three tests call `before` and `find` by hand and change the list in between,
 * while the deletions run as a whole against a mocked `send`.
 */
import { expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { minCache } from '@/utils/min-cache'
import { addressDelete } from './address'
import { orderReturnDelete } from './after-sale'
import { findByLatestRow, findByRowMissingFromPage, findByTotal } from './find-outcome'
import { infoDelete } from './invoice-title'
import { postDeleteOrder } from './my-order'
import { del } from './receipt-channel'
import { deteteMemberSize } from './size'

const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))

test('finds a new row at the top of a list, but no older row that moves up and no row of other members', async () => {
  let ids = [4, 3]
  const { before, find } = findByLatestRow(
    async () => ids.map((id) => ({ id })),
    ({ id }) => id !== 6,
  )
  const known = await before()
  const found = []
  // The loop assigns the outer `ids`, which the loader reads. With 4 and 3 known, [3, 2] has
  // nothing above the first known row, so 2 merely moved up. In [6, 5, 4] the rows above 4 are 6,
  // which isn't the member's own, and 5. The last list still has both known rows, so all of it is
  // searched.
  for (ids of [
    [3, 2],
    [6, 3],
    [6, 5, 4],
    [4, 6, 3, 5], // as in a list that is sorted by likes
  ])
    found.push(await find(known))
  expect(found).toEqual([undefined, undefined, { id: 5 }, { id: 5 }])
})

test.each<[string, () => Promise<unknown>]>([
  ['an address', () => addressDelete({ id: 7 })],
  ['a return', () => orderReturnDelete({ id: 7 })],
  ['an order', () => postDeleteOrder({ orderCode: 'A7' })],
  ['an invoice title', () => infoDelete({ id: 7 })],
  ['an account for withdrawals', () => del({ id: 7 })],
  ['a size', () => deteteMemberSize({ id: 7 })],
])('deleting %s begins with the deletion, and loads the list only after a lost response', async (_, act) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  minCache.clear()
  send.mockClear().mockResolvedValue({ data: { code: '0', data: [] }, header: {}, cookies: [] })
  // Goes before the default answer, but for one request only: the deletion is lost, and whatever
  // follows gets an empty list.
  send.mockRejectedValueOnce(new PhoneError('request:fail'))
  await act()
  const [first, ...others] = send.mock.calls.map(([{ url }]) => url.includes('/delete'))
  // The first request deletes, at least one more follows, and none of those deletes again.
  expect([first, others.length > 0, others.some(Boolean)]).toEqual([true, true, false])
})

test('a missing row counts as deleted only if it was listed before', async () => {
  let rows = [{ id: 1 }, { id: 2 }]
  const [last, further] = ['2', '3'].map((id) => findByRowMissingFromPage(async () => rows, id))
  // Row 2 is listed, so its absence can prove something later. Row 3 was never there, so `before`
  // gives `undefined` instead of `true`.
  expect([await last.before(), await last.find(), await further.before()]).toEqual([true, false, undefined])
  rows = [{ id: 1 }]
  expect(await last.find()).toBe(true)
})

test('a new row is recognised by the total, or without a total only if the list was empty before', async () => {
  const response = { data: [] as object[], total: undefined as number | undefined }
  const { before, find } = findByTotal(async () => response)
  const none = await before()
  expect(await find(none)).toBe(false)
  response.data = [{}]
  // A row without a total makes the count `undefined`, which passes as new because the list was
  // empty before.
  expect(await find(none)).toBe(true)
  expect(await before()).toBeUndefined()
  // A total of 0 beside an existing row is treated like a missing total: the count stays unknown.
  for (response.total of [0, undefined]) expect(await before()).toBeUndefined()
  response.total = 7
  expect(await find(7)).toBe(false)
  expect(await find(6)).toBe(true)
})
