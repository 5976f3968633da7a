/*
 * Checks the count of likes on fake timers, from taps through sending to the server's
 * confirmation. Own likes are shown at once and move into the total when `send` resolves to
 * `true`; after `false` they wait for the next `flush`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useLiveLikes } from './use-live-likes'

type Send = Parameters<typeof useLiveLikes>[0]

beforeEach(() => void vi.useFakeTimers())

test('ten quick likes are sent together, and stay counted if the server’s number doesn’t include them yet', async () => {
  let respond!: (isSent: boolean) => void
  const send = vi.fn<Send>(() => new Promise((done) => (respond = done)))
  const likes = effectScope().run(() => useLiveLikes(send))!
  likes.updateTotal(100)
  for (let tap = 0; tap < 10; tap++) {
    likes.countOwnLike()
    // Each 150 ms gap is shorter than the 300 ms pause, so every tap restarts the timer and
    // nothing is sent yet.
    await vi.advanceTimersByTimeAsync(150)
  }
  expect(likes.likesCount.value).toBe(110)
  likes.addOthersLikes(5)
  likes.updateTotal(105) // the server's number doesn't include the viewer's likes yet
  // The total is 100 + 5 = 105, and the 10 uncounted own likes are added to it.
  expect(likes.likesCount.value).toBe(115)
  await vi.advanceTimersByTimeAsync(300)
  expect(send.mock.calls).toMatchObject([[{ likeCount: 10 }]])
  respond(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(likes.likesCount.value).toBe(115)
  likes.updateTotal(115)
  expect(likes.likesCount.value).toBe(115)
  expect(likes.othersLikes.value).toBe(5) // the viewer's own 10 likes don't count as likes from others
})

test('likes without a response are sent again with the same id, and later likes with their own', async () => {
  const send = vi.fn<Send>(async () => false)
  const likes = effectScope().run(() => useLiveLikes(send))!
  likes.addOthersLikes(5)
  expect(likes.likesCount.value).toBeUndefined() // the server's total isn't known yet
  likes.updateTotal(0)
  for (let tap = 0; tap < 3; tap++) {
    likes.countOwnLike()
    // After 400 ms the first like has been sent alone and failed. The next two then start no timer
    // and stay unsent until `flush`.
    await vi.advanceTimersByTimeAsync(400)
  }
  expect(likes.likesCount.value).toBe(3)
  expect(send).toHaveBeenCalledTimes(1)
  send.mockResolvedValue(true)
  await likes.flush()
  const [[firstPraise], [repeatedPraise], [laterPraise]] = send.mock.calls
  expect(repeatedPraise).toEqual(firstPraise)
  expect([firstPraise.likeCount, laterPraise.likeCount]).toEqual([1, 2])
  expect(laterPraise.praiseId).not.toBe(firstPraise.praiseId)
  await likes.flush()
  expect(send).toHaveBeenCalledTimes(3)
  expect(likes.likesCount.value).toBe(3)
  // `Number('1.2万')` is NaN, which adds 0 to the likes from others.
  likes.updateTotal('1.2万')
  expect(likes.likesCount.value).toBe('1.2万')
})
