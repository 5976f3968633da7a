import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { likeAdd, likeDelete } from '@/api/post'
import { router } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'
import { useToggle } from './use-toggle'

vi.mock('@/api/post', () => ({ likeAdd: vi.fn(async () => ({ data: 5 })), likeDelete: vi.fn(async () => ({})) }))
const { setUt } = useLoginStore()
beforeEach(() => setUt(`login-${Math.random()}`))

const post = (isOn: number, count: number, requestedAt?: number) =>
  useToggle('post', () => ({ id: 7, isOn, count, requestedAt }))
const shown = ({ isOn, count }: ReturnType<typeof post>) => [isOn, count]

test('a like shows on all pages at once, is sent only once, and is undone if the server refuses', async () => {
  const [card, page] = [post(0, 12), post(0, 12)]
  const done = page.toggle()
  void card.toggle()
  expect([card, page].map(shown)).toEqual(Array(2).fill([true, 13]))
  expect(await done).toMatchObject({ isOn: true, data: 5 })
  expect(likeAdd).toHaveBeenCalledExactlyOnceWith({ postId: 7 })

  vi.mocked(likeDelete).mockRejectedValueOnce({ code: '1', message: '操作太频繁' })
  const refused = card.toggle()
  expect(shown(page)).toEqual([false, 12])
  expect(await refused).toBeUndefined()
  expect([card, page].map(shown)).toEqual(Array(2).fill([true, 13]))
})

test('a like corrects lists that were loaded before it, but not lists that are loaded later', async () => {
  vi.useFakeTimers({ now: 1000 })
  await post(0, 12).toggle()
  expect(shown(post(0, 12, 900))).toEqual([true, 13])
  expect(shown(post(1, 13))).toEqual([true, 13])
  // The member has removed the like on another phone.
  expect(shown(post(0, 12, 1100))).toEqual([false, 12])
  vi.useRealTimers()
})

test('a guest’s like opens the login, and members see only their own likes', async () => {
  await post(0, 12).toggle()
  setUt('another')
  expect(shown(post(0, 13))).toEqual([false, 13])

  setUt('')
  vi.mocked(likeAdd).mockClear()
  const push = vi.spyOn(router, 'push').mockResolvedValue(undefined as never)
  let like!: ReturnType<typeof post>
  mount({ setup: () => ((like = post(0, 13)), () => null) })
  await like.toggle()
  expect(push).toHaveBeenCalledWith('UserLogin')
  expect(likeAdd).not.toHaveBeenCalled()
})
