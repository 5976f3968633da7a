/*
 * Mounts real lists and records on a hand-made page and checks which failed requests are repeated,
 * and when. Three causes are tested: the success of another request on the page, the return of the
 * network, and a new login. Page events and mocked responses drive each case, and the states and
 * call counts show the result. The login token lives in `minCache` as `ut`, which is shared by the
 * whole file, so the last test has to set and delete it in order.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { pageKey } from '@/kit/pages/hooks'
import { createPage, type PageRecord, type Route } from '@/kit/pages/page'
import { minCache } from '@/utils/min-cache'
import { usePagedList, type PagedList } from './use-paged-list'
import { useRecord, type ShownRecord } from './use-record'

/**
 * Provides the page under `pageKey`, as the failed requests are kept in one set for each page.
 * `setUpRequests` has to run within `setup`, where the hooks can register for page events and
 * disposal.
 */
function mountPage(setUpRequests: () => void) {
  const page = createPage({ name: 'Index' } as PageRecord, {} as Route)
  const setup = () => (setUpRequests(), () => null)
  return { page, shown: mount({ setup }, { global: { provide: { [pageKey as symbol]: page } } }) }
}

test('a retry reloads everything that has failed on the page, but nothing that has loaded', async () => {
  let isServerUp = false
  const respondIfUp = async <Data>(data: Data) => {
    if (!isServerUp) throw { code: '1' }
    return { data }
  }
  const loadSum = vi.fn(() => respondIfUp({ sum: 7 }))
  const loadBroken = vi.fn((): Promise<{ data: object }> => Promise.reject({ code: '1' }))
  const loadKnown = vi.fn(async () => ({ data: {} }))
  let sum!: ShownRecord<{ sum: number }>, rows!: PagedList<{ id: number }>, broken!: ShownRecord<object>
  const { page, shown } = mountPage(() => {
    sum = useRecord(loadSum)
    broken = useRecord(loadBroken)
    useRecord(loadKnown)
    rows = usePagedList(() => respondIfUp([{ id: 1 }]))
  })
  page.emit('show')
  await vi.waitFor(() => expect([sum.state, rows.state, broken.state]).toEqual(['failed', 'failed', 'failed']))

  isServerUp = true
  // When this request begins, `sum` and `broken` are noted as having failed earlier. Its success
  // repeats both.
  void rows.loadMore()
  await vi.waitFor(() => expect([sum.state, rows.state, broken.state]).toEqual(['ready', 'ready', 'failed']))
  expect(sum.data).toEqual({ sum: 7 })
  expect(loadKnown).toHaveBeenCalledTimes(1)
  // The request that keeps failing was repeated after each success of another, but not endlessly.
  await new Promise((done) => setTimeout(done, 20))
  // At most 3 calls: one at `show`, one after `rows` has loaded, and one after `sum` has loaded,
  // if `broken` had failed again by then. `broken` never succeeds here, so it sets off no further
  // repeats.
  expect(loadBroken.mock.calls.length).toBeLessThanOrEqual(3)

  // A refresh of a list that works also reloads the part of the page that has failed.
  loadBroken.mockImplementation(async () => ({ data: {} }))
  await rows.refresh()
  await vi.waitFor(() => expect(broken.state).toBe('ready'))
  shown.unmount()
})

test('when the network returns, requests that got no response are repeated, but not those that were refused', async () => {
  const load = vi
    .fn()
    .mockRejectedValueOnce(new PhoneError('request:fail'))
    .mockResolvedValue({ data: { sum: 7 } })
  const refuse = vi.fn((): Promise<{ data: object }> => Promise.reject({ code: '1', message: '订单不存在' }))
  let sum!: ShownRecord<{ sum: number }>, gone!: ShownRecord<object>
  const { page } = mountPage(() => {
    // With `once`, the requests start without a `show` event, and later events of the page don't
    // reload them by themselves.
    sum = useRecord(load, { loads: 'once' })
    gone = useRecord(refuse, { loads: 'once' })
  })
  await vi.waitFor(() => expect([sum.state, gone.state]).toEqual(['failed', 'failed']))
  page.emit('online')
  // A second event in a row must not send the request twice: the first load and one repeat make
  // the 2 calls expected below.
  page.emit('online')
  await vi.waitFor(() => expect(sum.data).toEqual({ sum: 7 }))
  expect([load.mock.calls.length, gone.refusal]).toEqual([2, '订单不存在'])
})

test('data that a guest was refused load again after the login, and not before', async () => {
  const load = vi
    .fn()
    .mockRejectedValueOnce({ code: '99', statusCode: 401, message: '请先登录' })
    .mockResolvedValue({ data: { sum: 7 } })
  let sum!: ShownRecord<{ sum: number }>
  const { page } = mountPage(() => (sum = useRecord(load, { loads: 'once' })))
  await vi.waitFor(() => expect(sum.state).toBe('failed'))
  page.emit('show')
  // The `show` handler waits for `nextTick` before it decides, so the count would prove nothing
  // without this pause.
  await new Promise((done) => setTimeout(done))
  expect(load).toHaveBeenCalledOnce()

  // The request was sent without a token, so this one differs from `latestLogin` and the next
  // `show` repeats it.
  minCache.set('ut', 'token')
  page.emit('show')
  await vi.waitFor(() => expect(sum.data).toEqual({ sum: 7 }))
  expect(load).toHaveBeenCalledTimes(2)

  load.mockRejectedValueOnce({ code: '99', message: '稍后再试' })
  await sum.reload()
  // The failed reload was sent with `token`. Having no login now is also a difference, but a
  // logout must not cause a repeat, so the count stays at 3: the refused load, the one after the
  // login and the reload.
  minCache.delete('ut')
  page.emit('show')
  await new Promise((done) => setTimeout(done))
  expect(load).toHaveBeenCalledTimes(3)
})
