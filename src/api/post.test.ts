/*
 * Checks that `infoAdd` finds the id of a new post when the response is lost, against a mocked
 * service that keeps its posts in a list and may cut or order its answers differently than asked.
 */
import { expect, test, vi } from 'vitest'
import { PhoneError } from '@/kit/failure'
import { infoAdd } from './post'

const send = vi.hoisted(() => vi.fn())
vi.mock('@/kit/http', () => ({ send }))

test.each([
  ['ten rows, but the newest first when asked', 10, true],
  ['as many as are asked for, always the most liked first', 100, false],
])('a new post is found after a lost response if the service returns %s', async (_, most, heedsOrder) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Likes fall from 20 to 9, so the new post with 0 likes comes last of 13: beyond a cut at ten
  // rows unless the newest are asked for first.
  const posts = Array.from({ length: 12 }, (_, index) => ({ id: index + 1, likeCount: 20 - index }))
  send.mockImplementation(async ({ url }: { url: string }) => {
    const query = new URL(url, location.href).searchParams
    if (url.includes('/add')) {
      // Stored before the error is thrown: the request arrived, only its response is lost.
      posts.push({ id: 13, likeCount: 0 })
      throw new PhoneError('request:fail')
    }
    const isNewest = heedsOrder && query.get('listOrderBy') === '0'
    const data = posts.toSorted((a, b) => (isNewest ? b.id - a.id : b.likeCount - a.likeCount))
    return {
      data: { code: '0', data: data.slice(0, Math.min(most, Number(query.get('limit')))) },
      header: {},
      cookies: [],
    }
  })
  expect(await infoAdd({ title: '周末' } as never, async () => 7)).toEqual({ data: 13 })
})
