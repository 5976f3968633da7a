/*
 * Mounts a block's list with rows left from before a reload, and checks which rows replace them
 * and which ones `loadMore` then adds.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import type { PagedList } from '@/hooks'
import { createPage, type PageRecord, type Route } from '@/kit/pages/page'
import { pageKey } from '@/kit/pages/hooks'
import { rowsBeforeReloadKey } from './page-data'
import { toPageOfRows, useBlockRows } from './block-rows'

test.each([
  ['far down gets all rows anew', 5000, [1, 2, 3, 4, 5, 6], [7, 8]],
  ['at its top begins with the first ones', 0, [1, 2], [3, 4]],
])('when a page reloads, a shopper %s', async (_, scrollTop, start, next) => {
  const page = createPage({ name: 'Index' } as PageRecord, {} as Route)
  page.scroller.value = { scrollTop } as HTMLElement
  // Five old rows at two per page take Math.ceil(5 / 2) = 3 pages. Far down, pages 1 to 3
  // therefore load together, and `loadMore` must go on with page 4, which holds rows 7 and 8.
  const before = [1, 2, 3, 4, 5].map((id) => ({ id }))
  let list!: PagedList<{ id: number }>
  const setup = () => {
    list = useBlockRows(7, async (page) => toPageOfRows([{ id: 2 * page - 1 }, { id: 2 * page }], true))
    return () => null
  }
  mount(
    { setup },
    { global: { provide: { [pageKey as symbol]: page, [rowsBeforeReloadKey as symbol]: new Map([[7, before]]) } } },
  )
  await flushPromises()
  const shownIds = () => list.items.map(({ id }) => id)
  expect(shownIds()).toEqual(start)
  await list.loadMore()
  expect(shownIds()).toEqual([...start, ...next])
})
