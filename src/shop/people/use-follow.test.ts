/*
 * Checks that two separate uses of `useFollow` for the same member share each change, including
 * whether the follow is mutual.
 */
import { expect, test, vi } from 'vitest'
import { commonFollowAdd } from '@/api/common'
import { useLoginStore } from '@/store/modules/login'
import { useFollow } from './use-follow'

vi.mock('@/utils/track', () => ({ userBehaviorTrackAjax: () => {} }))

// The answer `true` to a follow means that the other member follows back, and makes `isMutual`
// true.
vi.mock('@/api/common', () => ({
  commonFollowAdd: vi.fn(async () => ({ data: true })),
  commonFollowDelete: vi.fn(async () => ({})),
}))

test('two members who follow each other are shown as friends on all open pages, until one unfollows', async () => {
  useLoginStore().setUt('a login')
  // Both pages loaded "not following" at time 0, so any later change outweighs what they loaded.
  const [post, account] = [0, 0].map((isOn) => useFollow(() => ({ id: 7, isOn, requestedAt: 0 })))
  const shownStates = () => [post, account].map(({ isOn, isMutual }) => [isOn, isMutual])

  expect(await post.toggle()).toBe(true)
  expect(commonFollowAdd).toHaveBeenCalledExactlyOnceWith({ followUserId: 7 })
  expect(shownStates()).toEqual(Array(2).fill([true, true]))
  // Unfollowing on the other page works because it already shows the follow made on the first.
  await account.toggle()
  expect(shownStates()).toEqual(Array(2).fill([false, false]))
})
