/*
 * Checks `usePagedList` from outside: a fake `load` supplies pages and failures, and the tests
 * compare the visible rows, the state and the requests that were sent. With `makeServer`, each
 * response waits until the test sends it, so responses can come late or in the wrong order;
 * elsewhere `load` answers by itself. Unless `loads` is 'later', a list requests its first page as
 * soon as it is created, so `requests[0]` exists before the test calls anything.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { feedback } from '@/kit/feedback'
import { pageKey } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'
import { usePagedList, type PagedList, type PageOfRows } from './use-paged-list'

interface Row {
  id: number
}
const rowsWithIds = (...ids: number[]) => ids.map((id) => ({ id }))
const shownIds = (list: { items: Row[] }) => list.items.map(({ id }) => id)

/** Returns a server whose responses the test sends one by one, in any order. */
function makeServer() {
  // The index is the order in which requests were sent, not the page number. `fail` rejects with a
  // plain object that has a `code`, which the list treats as a refusal by the server, unlike an
  // `Error`.
  const requests: { page: number; respond: (page: PageOfRows<Row>) => void; fail: () => void }[] = []
  const load = (page: number) =>
    new Promise<PageOfRows<Row>>((resolve, reject) =>
      requests.push({ page, respond: resolve, fail: () => reject({ code: '1' }) }),
    )
  // A timer fires only after the pending promise callbacks have run, so the list has dealt with a
  // response by then.
  const waitForUpdates = () => new Promise((done) => setTimeout(done))
  return { requests, load, waitForUpdates, requestedPages: () => requests.map(({ page }) => page) }
}

test('the note about a request without a response is deleted when the shopper sees the list that shows its outcome', async () => {
  const { requests, load, waitForUpdates } = makeServer()
  // Has just the parts of a page that the list and its hooks use here. `isTop` and `layers` decide
  // whether the shopper can see the list.
  const page = { record: { name: 'MyCoupon' }, isTop: ref(false), layers: new Set<string>(), on: () => () => {} }
  let list!: PagedList<Row>
  const setup = () => {
    list = usePagedList(load, { loads: 'later' })
    return () => null
  }
  mount({ setup }, { global: { provide: { [pageKey as symbol]: page } } })
  const coupon = { name: 'coupon', by: {}, place: 'MyCoupon' } as const
  const goods = { name: 'goods', by: {}, place: 'Cart' } as const
  // Differs from `coupon` only in `by`, so it shows that the notes of someone else stay, even for
  // the same page.
  const others = { ...coupon, by: { ut: 'another member' } }
  minCache.set('unsettledDeeds', [coupon, goods, others])
  // The list loads successfully in all three rounds, but only in the last is its page on top
  // without a popup. Only then is the note about the coupon deleted; `goods` stays because it
  // belongs to another page.
  for (const [isTop, popups, remaining] of [
    [false, [], [coupon, goods, others]],
    [true, ['popup'], [coupon, goods, others]],
    [true, [], [goods, others]],
  ] as const) {
    page.isTop.value = isTop
    page.layers = new Set(popups)
    void list.reload()
    requests.at(-1)!.respond(rowsWithIds(1))
    await waitForUpdates()
    expect(minCache.get('unsettledDeeds')).toEqual(remaining)
  }
})

test('loads each page once, and ends with a page that isn’t full', async () => {
  const { requests, load, waitForUpdates, requestedPages } = makeServer()
  const list = usePagedList(load, { size: 2 })
  // Sends nothing, since the first page is already loading. The second of the two calls further
  // down is ignored for the same reason.
  void list.loadMore()
  requests[0].respond(rowsWithIds(1, 2))
  await waitForUpdates()
  void list.loadMore()
  void list.loadMore()
  // One row is fewer than the two requested, so the list is finished, and the total becomes the
  // number of rows received: 2 + 1 = 3.
  requests[1].respond({ data: rowsWithIds(3) })
  await waitForUpdates()
  void list.loadMore()
  expect(requestedPages()).toEqual([1, 2])
  expect(shownIds(list)).toEqual([1, 2, 3])
  expect(list).toMatchObject({ isFinished: true, total: 3 })
})

test('the shopper’s changes stay visible while older responses arrive', async () => {
  const { requests, load, waitForUpdates } = makeServer()
  const list = usePagedList(load, { isWhole: true })
  void list.loadMore()
  requests[0].respond(rowsWithIds(1, 2, 3))
  await waitForUpdates()

  void list.reload()
  const saved: (() => void)[] = []
  const save = () => new Promise<void>((done) => saved.push(done))
  void list.change(rowsWithIds(2, 3), save)
  // `change` has made this request out of date. Its response still contains row 1, which would
  // otherwise reappear.
  requests[1].respond(rowsWithIds(1, 2, 3))
  await waitForUpdates()
  expect(shownIds(list)).toEqual([2, 3])

  void list.change(rowsWithIds(3), save)
  // The first change is saved, but a newer one is still on its way, so no reload follows and the
  // number of requests stays 2. Only the end of the second change sends the third request.
  saved[0]()
  await waitForUpdates()
  expect([shownIds(list), requests.length]).toEqual([[3], 2])
  saved[1]()
  await waitForUpdates()
  requests[2].respond(rowsWithIds(3, 4))
  await waitForUpdates()
  expect(list).toMatchObject({ items: rowsWithIds(3, 4), state: 'ready' })
})

// Each case has the first page as the server sends it, and the state that follows with two rows
// per page. `hasMore` decides if it is sent. Otherwise, a page without any usable row ends the
// list, even if `total` is 9. A broken row isn't shown but still counts: `[null, row]` is a full
// page, so more may follow.
test.each([
  ['fewer than all', { data: rowsWithIds(1, 2), total: 3 }, { isFinished: false, isEmpty: false }],
  ['all there are', { data: rowsWithIds(1, 2), total: 2 }, { isFinished: true, isEmpty: false }],
  ['nothing', { data: null }, { isFinished: true, isEmpty: true, total: 0 }],
  [
    'a full page, and nobody who counts',
    { data: rowsWithIds(1, 2), total: 0 },
    { isFinished: false, total: undefined },
  ],
  ['nothing of a wrong total', { data: [], total: 9 }, { isFinished: true, isEmpty: true }],
  ['one row, and more to follow', { data: rowsWithIds(1), hasMore: true }, { isFinished: false, isEmpty: false }],
  ['all rows, as the server tells', { data: rowsWithIds(1, 2), hasMore: false }, { isFinished: true, isEmpty: false }],
  ['a broken row', { data: [null, ...rowsWithIds(2)] as Row[] }, { isFinished: false, items: rowsWithIds(2) }],
  ['broken rows alone', { data: [[], null] as never, total: 9 }, { isFinished: true, isEmpty: true }],
])('knows whether there are more rows after a first page with %s', async (_, page, state) => {
  const list = usePagedList(async () => page, { size: 2 })
  await vi.waitFor(() => expect(list.state).toBe('ready'))
  expect(list).toMatchObject(state)
})

const repeated = [rowsWithIds(1, 2), rowsWithIds(3, 4), rowsWithIds(3, 4)]
// Each case lists the server's successive pages. All end with rows 1 to 4, and the number of
// requests must equal the number of pages, so a list that stops too early or too late fails. A
// repeated page counts as empty if there is no `total`. With `total: 6`, it counts as rows
// instead: 2 + 2 + 2 = 6 ends the list, although only four rows differ.
test.each<[string, PageOfRows<Row>[], Partial<Parameters<typeof usePagedList<Row>>[1]>?]>([
  ['an empty page', [...repeated.slice(0, 2), []]],
  ['a page that repeats the one before', repeated],
  ['a page that repeats the one before, if rows have no key', repeated, { key: '' }],
  ['a repeated page with more rows than requested', [rowsWithIds(1, 2, 3, 4), rowsWithIds(1, 2, 3, 4)], { size: 1 }],
  [
    'as many rows as `total`, not after a repeated page before that',
    [rowsWithIds(1, 2), rowsWithIds(1, 2), rowsWithIds(3, 4)].map((data) => ({ data, total: 6 })),
  ],
  [
    '`hasMore: false`, not after an empty page before that',
    [
      { data: rowsWithIds(1, 2), hasMore: true },
      { data: [], hasMore: true },
      { data: rowsWithIds(3, 4), hasMore: false },
    ],
  ],
  [
    'two empty pages in a row, even with `hasMore: true`',
    [rowsWithIds(1, 2), [], rowsWithIds(3, 4), [], []].map((data) => ({ data, hasMore: true })),
  ],
  [
    'a page that comes three times, even with `hasMore: true`',
    [rowsWithIds(1, 2), rowsWithIds(3, 4), rowsWithIds(3, 4), rowsWithIds(3, 4)].map((data) => ({
      data,
      hasMore: true,
    })),
  ],
])('a list stops loading after %s', async (_, pages, options) => {
  const load = vi.fn(async (page: number) => {
    await new Promise((resolve) => setTimeout(resolve))
    return pages[page - 1] ?? pages.at(-1)
  })
  const list = usePagedList(load, { size: 2, ...options })
  // Loops four times, once per letter. That is enough for the longest case, since the list
  // requests the page after an empty one by itself. Calls after the end send nothing.
  for (const _ of 'four') await vi.waitFor(() => expect(list.state).toBe('ready')).then(list.loadMore)
  expect([shownIds(list), load.mock.calls.length]).toEqual([[1, 2, 3, 4], pages.length])
  // With two rows per page, the reload first asks for all pages in one request. It gets only the
  // two rows of the first page, and so repeats the reload page by page.
  await list.reload()
  expect(list).toMatchObject({ items: rowsWithIds(1, 2, 3, 4), isFinished: true })
})

// An object in `data` can't be read as rows. The list must not tell the shopper that there is
// nothing when it doesn't know.
test('a list fails instead of being empty if the server sends a record', async () => {
  const list = usePagedList(async () => ({ data: { 0: {} } as never }))
  await vi.waitFor(() => expect(list).toMatchObject({ state: 'failed', isEmpty: false }))
})

test('loadMore repeats a page that has failed, and the loaded rows stay', async () => {
  const { requests, load, waitForUpdates, requestedPages } = makeServer()
  const list = usePagedList(load, { size: 1 })
  requests[0].respond(rowsWithIds(1))
  await waitForUpdates()
  void list.loadMore()
  requests[1].fail()
  await waitForUpdates()
  expect(list.state).toBe('failed')
  expect(shownIds(list)).toEqual([1])
  // The failed request hasn't advanced the page count, so page 2 is requested again.
  void list.loadMore()
  requests[2].respond(rowsWithIds(2))
  await waitForUpdates()
  expect(requestedPages()).toEqual([1, 2, 2])
  expect(shownIds(list)).toEqual([1, 2])
})

test('after a failed reload, loadMore reloads the shown rows before it loads the next page', async () => {
  const { requests, load, waitForUpdates, requestedPages } = makeServer()
  const list = usePagedList(load, { size: 1 })
  requests[0].respond({ data: rowsWithIds(1), hasMore: false })
  await waitForUpdates()
  void list.reload()
  requests[1].fail()
  await waitForUpdates()
  // The list was finished before the reload failed, but `loadMore` checks for a failed reload
  // first. The new response has a full page and no `hasMore`, so the list goes on to page 2
  // afterwards.
  void list.loadMore()
  requests[2].respond(rowsWithIds(3))
  await waitForUpdates()
  void list.loadMore()
  expect(requestedPages()).toEqual([1, 1, 1, 2])
  expect(shownIds(list)).toEqual([3])
})

test('a refused refresh by the shopper shows a toast, and a refused automatic reload doesn’t', async () => {
  const load = vi.fn(async () => rowsWithIds(1))
  const list = usePagedList(load)
  await vi.waitFor(() => expect(shownIds(list)).toEqual([1]))
  load.mockRejectedValue({ code: '1', message: '系统繁忙' })
  await list.reload()
  expect(feedback.toast).toBeUndefined()
  await list.refresh()
  expect(feedback.toast).toMatchObject({ title: '系统繁忙' })
  expect(shownIds(list)).toEqual([1])
})

test('a refused refresh shows no message once the shopper has left the list', async () => {
  // The toast is shared by all tests in this file, and the test before leaves one behind.
  feedback.toast = undefined
  let list!: PagedList<Row>
  const load = vi.fn(async () => rowsWithIds(1))
  const shown = mount({ setup: () => ((list = usePagedList(load)), () => null) })
  await vi.waitFor(() => expect(shownIds(list)).toEqual([1]))
  load.mockRejectedValue({ code: '1', message: '系统繁忙' })
  const isRefreshed = list.refresh()
  // The list checks whether the shopper has left when the failure arrives, not when the request
  // begins. It needs a component for this, which is why the list is mounted here.
  shown.unmount()
  await isRefreshed
  expect(feedback.toast).toBeUndefined()
})

test('only the response to the newest request counts, even if older ones arrive later', async () => {
  const { requests, load, waitForUpdates } = makeServer()
  const list = usePagedList(load, { size: 1 })
  void list.reset()
  requests[1].respond(rowsWithIds(2))
  await waitForUpdates()
  requests[0].respond(rowsWithIds(1))
  await waitForUpdates()
  expect(shownIds(list)).toEqual([2])

  void list.loadMore()
  void list.reset()
  expect(shownIds(list)).toEqual([])
  requests[3].respond(rowsWithIds(4))
  // The failure of an older request must not turn the state to `failed` after the newer one has
  // succeeded.
  requests[2].fail()
  await waitForUpdates()
  expect(list.state).toBe('ready')
  expect(shownIds(list)).toEqual([4])
})

test('a reload asks for all pages that are shown', async () => {
  const { requests, load, waitForUpdates, requestedPages } = makeServer()
  const list = usePagedList(load, { size: 1 })
  requests[0].respond(rowsWithIds(1))
  await waitForUpdates()
  void list.loadMore()
  requests[1].respond(rowsWithIds(2))
  await waitForUpdates()
  void list.reload()
  expect(shownIds(list)).toEqual([1, 2])
  // Both requests are sent at the same time and answered in reverse. The rows still follow the
  // order of the pages, not that of the responses.
  requests[3].respond(rowsWithIds(4))
  requests[2].respond(rowsWithIds(3))
  await waitForUpdates()
  expect(shownIds(list)).toEqual([3, 4])
  void list.loadMore()
  expect(requestedPages()).toEqual([1, 2, 1, 2, 3])
})

test('a row that moves to the next page is shown only once, but all rows without an id are shown', async () => {
  // The keys 2 and '2' count as the same row, since keys are compared as text. An id of 0 counts
  // as no id, so both of these rows stay.
  const pages = [rowsWithIds(1, 2), rowsWithIds('2' as never, 0), rowsWithIds(0)]
  const list = usePagedList(async (page) => pages[page - 1], { size: 2, key: 'id' })
  await vi.waitFor(() => expect(list.state).toBe('ready'))
  await list.loadMore()
  await list.loadMore()
  expect(shownIds(list)).toEqual([1, 2, 0, 0])
})

/** Returns `count` rows, numbered from `first` on. */
const rowsFrom = (first: number, count: number) =>
  rowsWithIds(...Array.from({ length: count }, (_, index) => first + index))

test('a reload loads up to a hundred rows per request, and the next page continues after them', async () => {
  const load = vi.fn(async (page: number, size: number) => rowsFrom((page - 1) * size, size))
  const list = usePagedList(load, { size: 40 })
  await vi.waitFor(() => expect(list.state).toBe('ready'))
  for (const _ of 'ab') await list.loadMore()
  load.mockClear()
  await list.reload()
  await list.loadMore()
  // Three pages of 40 are shown, and at most 100 rows fit into a request, so each request asks for
  // two pages. Two requests are needed, and they bring 160 rows, which is four pages. The next
  // page is therefore 5, not 4.
  expect(load.mock.calls.map(([page, size]) => [page, size])).toEqual([
    [1, 80],
    [2, 80],
    [5, 40],
  ])
  expect(shownIds(list)).toEqual(shownIds({ items: rowsFrom(0, 200) }))
})

const tooMany = { code: '1', message: '每页最多10条' }
// `facts` are the fields that the service sends beside its rows. Without them, it refuses any
// request for more than ten rows.
test.each([
  ['gives ten at most', { total: 99 }],
  ['gives ten at most, and tells that more follow', { hasMore: true }],
  ['gives ten at most, and counts nothing', {}],
  ['refuses more than ten', undefined],
])('a reload keeps all rows, and loads ten per request from then on, if the service %s', async (_, facts) => {
  let list!: PagedList<Row>
  const counts: number[] = []
  const load = vi.fn(async (page: number, size: number) => {
    // Notes how many rows are visible at each request. `list` is still undefined at the first one,
    // which is sent before `usePagedList` returns.
    counts.push(list?.items.length)
    if (size > 10 && !facts) throw tooMany
    return { ...facts, data: rowsFrom(10 * (page - 1), 10) }
  })
  list = usePagedList(load)
  await vi.waitFor(() => expect(list.state).toBe('ready'))
  for (const _ of 'ab') await list.loadMore()
  const requestsSinceLastCall = () => load.mock.calls.splice(0).map(([page, size]) => `${page}×${size}`)
  requestsSinceLastCall()
  counts.length = 0
  await list.reload()
  // The single request for 30 rows falls short, so three requests for ten follow. The 30 old rows
  // stay visible during all four.
  expect([requestsSinceLastCall(), counts]).toEqual([['1×30', '1×10', '2×10', '3×10'], Array(4).fill(30)])
  // The list has remembered the limit, and doesn't try 30 rows again.
  await list.reload()
  await list.loadMore()
  expect(requestsSinceLastCall()).toEqual(['1×10', '2×10', '3×10', '4×10'])
  expect(shownIds(list)).toEqual(shownIds({ items: rowsFrom(0, 40) }))
})

test('after most rows were removed, loadMore continues with the next row, even if the service returns only ten at a time', async () => {
  let first = 0
  const list = usePagedList(async (page: number) => rowsFrom(first + 10 * (page - 1), 10))
  await vi.waitFor(() => expect(list.state).toBe('ready'))
  for (const _ of 'ab') await list.loadMore()
  // Five of 30 rows stay in the list. The reload asks for 30 and gets ten, which must be compared
  // with the 30 rows received before, not with the five still shown. Otherwise the ten would pass
  // as three complete pages, and `loadMore` would skip rows 35 to 54.
  await list.change(list.items.slice(25), async () => void (first = 25))
  await list.loadMore()
  expect(shownIds(list)).toEqual(shownIds({ items: rowsFrom(25, 40) }))
})

test('if several changes in a row fail, the list shows its rows from before the first one', async () => {
  const list = usePagedList(async () => rowsWithIds(1, 2, 3), { isWhole: true, loads: 'later' })
  list.items = rowsWithIds(1, 2, 3)
  let fail!: (error: Error) => void
  const first = list.change(rowsWithIds(2, 3), () => new Promise((_, reject) => (fail = reject)))
  // Each change starts while the one before is still being saved, so its old rows are themselves
  // unsaved. When it fails, the list has to go back through the failed changes to rows 1, 2 and 3.
  const second = list.change(rowsWithIds(3), () => first.then(() => Promise.reject(new Error('offline'))))
  const third = list.change([], () => second.then(() => Promise.reject(new Error('offline'))))
  const shown = vi.fn(() => shownIds(list))
  // Records the rows at the moment when the list would reload, since a real reload would replace
  // them and hide a mistake.
  vi.spyOn(list, 'reload').mockImplementation(async () => void shown())
  fail(new Error('offline'))
  await third
  expect(shown).toHaveReturnedWith([1, 2, 3])
})
