/*
 * Mounts three records and a list on one page, lets all but one fail, and then makes a single
 * request succeed. That success must bring back the others that had failed, without asking again
 * for what has already loaded. One record goes on failing, which shows that the repeats come to an
 * end.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { pageKey } from '@/kit/pages/hooks'
import { createPage, type PageRecord, type Route } from '@/kit/pages/page'
import { usePagedList, type PagedList } from './use-paged-list'
import { useRecord, type ShownRecord } from './use-record'

test('one "try again" brings all that had failed on the page, and asks for nothing else', async () => {
  let isWell = false
  const answer = async <Data>(data: Data) => {
    if (!isWell) throw { code: '1' }
    return { data }
  }
  const loadSum = vi.fn(() => answer({ sum: 7 }))
  const loadBroken = vi.fn((): Promise<{ data: object }> => Promise.reject({ code: '1' }))
  const loadKnown = vi.fn(async () => ({ data: {} }))
  let sum!: ShownRecord<{ sum: number }>, rows!: PagedList<{ id: number }>, broken!: ShownRecord<object>
  const page = createPage({ name: 'Any' } as PageRecord, {} as Route)
  const setup = () => {
    sum = useRecord(loadSum)
    broken = useRecord(loadBroken)
    // Its result isn't kept, since only the number of calls matters: having loaded at `show`, it
    // must not be asked again.
    useRecord(loadKnown)
    rows = usePagedList(() => answer([{ id: 1 }]))
    return () => null
  }
  const shown = mount({ setup }, { global: { provide: { [pageKey as symbol]: page } } })
  page.tell('show')
  await vi.waitFor(() => expect([sum.state, rows.state, broken.state]).toEqual(['failed', 'failed', 'failed']))

  isWell = true
  // Stands for the tap on "try again". Only the list is asked directly; `sum` and `broken` follow
  // once it is ready.
  void rows.loadMore()
  await vi.waitFor(() => expect([sum.state, rows.state, broken.state]).toEqual(['ready', 'ready', 'failed']))
  expect(sum.data).toEqual({ sum: 7 })
  expect(loadKnown).toHaveBeenCalledTimes(1)
  // The one that stays broken was asked again after each that came back, not for ever.
  await new Promise((done) => setTimeout(done, 20))
  // One call at `show`, one after the list and one after `sum` make 3 at most.
  expect(loadBroken.mock.calls.length).toBeLessThanOrEqual(3)

  // Whoever pulls at a list that had never failed gets the rest of the page, too.
  loadBroken.mockImplementation(async () => ({ data: {} }))
  await rows.refresh()
  await vi.waitFor(() => expect(broken.state).toBe('ready'))
  shown.unmount()
})
