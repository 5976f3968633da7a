/*
 * Checks `useToggle` with likes of one post, whose requests are mocked. Each use stands for a page
 * that has loaded its own state and count, while the member's changes are shared between them. The
 * tests cover showing a change before the server answers, undoing it, quick taps, lists of
 * different age, and changes of login.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { likeAdd, likeDelete } from '@/api/post'
import { router } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'
import { useToggle } from './use-toggle'

vi.mock('@/api/post', () => ({ likeAdd: vi.fn(async () => ({ data: 5 })), likeDelete: vi.fn(async () => ({})) }))
const { setUt } = useLoginStore()
// Changes are kept by login for as long as the module lives. Without a new login, a like of post 7
// would show in the next test.
beforeEach(() => setUt(`login-${Math.random()}`))

/**
 * Without `requestedAt` the state counts as loaded at time 0, so any change by the member
 * outweighs it.
 */
const usePostLike = (isOn: number, count: number, requestedAt?: number) =>
  useToggle('post', () => ({ id: 7, isOn, count, requestedAt }))
const shownStateOf = ({ isOn, count }: ReturnType<typeof usePostLike>) => [isOn, count]

test('a like shows on all pages at once, and is undone if the server refuses', async () => {
  const [card, page] = [usePostLike(0, 12), usePostLike(0, 12)]
  const done = page.toggle()
  // Checked before the request is awaited. The count is 12 others, without this member, plus 1.
  expect([card, page].map(shownStateOf)).toEqual(Array(2).fill([true, 13]))
  expect(await done).toMatchObject({ isOn: true, data: 5 })
  expect(likeAdd).toHaveBeenCalledExactlyOnceWith({ postId: 7 })

  vi.mocked(likeDelete).mockRejectedValueOnce({ code: '1', message: '操作太频繁' })
  const refused = card.toggle()
  expect(shownStateOf(page)).toEqual([false, 12])
  expect(await refused).toBeUndefined()
  // The refusal brings back the saved like, not the state that the pages had loaded, which was off
  // with 12.
  expect([card, page].map(shownStateOf)).toEqual(Array(2).fill([true, 13]))
})

test('each of several quick taps counts, and the server gets the last state', async () => {
  const like = usePostLike(0, 12)
  vi.mocked(likeAdd).mockClear()
  vi.mocked(likeDelete).mockClear()
  const done = like.toggle()
  // Sends nothing itself, since the first call's request is still running. That call sees the
  // newer state after its answer and sends the removal.
  void like.toggle()
  expect(shownStateOf(like)).toEqual([false, 12])
  expect(await done).toMatchObject({ isOn: false })
  expect([likeAdd, likeDelete].map((call) => vi.mocked(call).mock.calls.length)).toEqual([1, 1])

  // On, off and on again: when the first request is answered, the state is again the one it sent.
  // So one more like is enough, and no removal is sent.
  const again = like.toggle()
  void like.toggle()
  void like.toggle()
  expect(await again).toMatchObject({ isOn: true })
  expect([likeAdd, likeDelete].map((call) => vi.mocked(call).mock.calls.length)).toEqual([2, 1])
  expect(shownStateOf(like)).toEqual([true, 13])
})

test('a like corrects lists that were loaded before it, but not lists that are loaded later', async () => {
  vi.useFakeTimers({ now: 1000 })
  await usePostLike(0, 12).toggle()
  // The like is saved at 1000, so it outweighs a list requested at 900.
  expect(shownStateOf(usePostLike(0, 12, 900))).toEqual([true, 13])
  // This list already contains the like: 13 less the member's own is 12, plus 1 is 13, so it isn't
  // counted twice.
  expect(shownStateOf(usePostLike(1, 13))).toEqual([true, 13])
  // This list was loaded after the like but doesn't contain it, since the member has removed it on another phone.
  expect(shownStateOf(usePostLike(0, 12, 1100))).toEqual([false, 12])
  vi.useRealTimers()
})

test('a guest’s like opens the login, and members see only their own likes', async () => {
  await usePostLike(0, 12).toggle()
  // The first member's change is kept under their login, so this one sees the loaded state.
  setUt('another')
  expect(shownStateOf(usePostLike(0, 13))).toEqual([false, 13])

  setUt('')
  vi.mocked(likeAdd).mockClear()
  const push = vi.spyOn(router, 'push').mockResolvedValue(undefined as never)
  let like!: ReturnType<typeof usePostLike>
  mount({ setup: () => ((like = usePostLike(0, 13)), () => null) })
  await like.toggle()
  expect(push).toHaveBeenCalledWith('UserLogin')
  expect(likeAdd).not.toHaveBeenCalled()
})
