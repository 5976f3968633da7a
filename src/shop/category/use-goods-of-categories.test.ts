/*
 * Runs the list against a simulated service that repeats its last page and fails once. Each case
 * gives the number of goods per category and the distinct requests expected, the last of which
 * fails first. The loop then loads to the end and compares rows, requests and reported goods.
 */
import { expect, test, vi } from 'vitest'
import type { SearchGoods } from '@/api/search'
import { useGoodsOfCategories } from './use-goods-of-categories'

const categories = [1, 2, 3, 4].map((id) => ({ id, name: `${id}` }))

test.each([
  { counts: [4, 12, 0, 5], expectedRequests: ['1,2,3,4 p1', '2 p2', '3,4 p1'] },
  { counts: [10, 0, 3, 10], expectedRequests: ['1,2,3,4 p1', '1 p2', '2,3,4 p1', '4 p2'] },
  { counts: [0, 0, 0, 0], expectedRequests: ['1,2,3,4 p1'] },
])(
  'categories with $counts goods list each product once, even if a page has to be loaded again',
  async ({ counts, expectedRequests }) => {
    const goodsOf = (id: number) =>
      Array.from({ length: counts[id - 1] }, (_, index) => ({ mpId: id * 100 + index }) as SearchGoods)
    /** Returns a page of a category's goods. After the end, it returns the last page again, as some services do. */
    const pageOf = (id: number, page: number, size: number) => {
      // With 10 goods, page 2 becomes min(2, 1) = 1, so the same ten come back.
      const last = Math.min(page, Math.ceil(counts[id - 1] / size) || 1)
      return goodsOf(id).slice((last - 1) * size, last * size)
    }
    const requests: string[] = []
    const complete = vi.fn()
    let lostRequests = 1
    const list = useGoodsOfCategories(
      categories,
      0,
      async (wanted, page, size) => {
        const request = `${wanted.map(({ id }) => id).join()} p${page}`
        // Throws before the request is recorded, and only on the first attempt, as `lostRequests`
        // then is 0.
        if (request === expectedRequests.at(-1) && lostRequests--) throw { code: 500 }
        requests.push(request)
        return Object.fromEntries(wanted.map(({ id }) => [id, pageOf(Number(id), page, size)]))
      },
      complete,
    )
    for (let page = 0; page < 9 && !list.isFinished; page++) {
      await vi.waitFor(() => expect(list.state).not.toBe('loading'))
      await list.loadMore()
    }
    // Sets, because a reload restarts the whole list page: with 4, 12, 0, 5 goods, losing "3,4 p1"
    // repeats "2 p2".
    expect(new Set(requests)).toEqual(new Set(expectedRequests))
    expect(list.items.flatMap(({ goods }) => goods?.mpId ?? [])).toEqual(
      [1, 2, 3, 4].flatMap((id) => goodsOf(id).map(({ mpId }) => mpId)),
    )
    expect(list.items.filter(({ goods }) => !goods).map(({ categoryIndex }) => categoryIndex)).toEqual(
      counts.flatMap((count, index) => (count ? [] : index)),
    )
    // Flattens calls and arguments down to single goods. A failed load throws before `onAdded`, so
    // nothing is counted twice.
    expect(complete.mock.calls.flat(2)).toHaveLength(counts.reduce((sum, count) => sum + count))
  },
)
