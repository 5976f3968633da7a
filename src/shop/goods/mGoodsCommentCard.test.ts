/*
 * Checks the review card through its visible text and the pressed state of its like button, and
 * `reviewMediaOf` directly, without a card. The like test is one sequence on a single card, so its
 * steps depend on their order: each starts from the count that the one before left.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { commentLike, commentLikeDelete } from '@/api/comment'
import { useLoginStore } from '@/store/modules/login'
import mGoodsCommentCard from './mGoodsCommentCard.vue'
import { reviewMediaOf } from './review-media'

vi.mock('@/api/comment', () => ({ commentLike: vi.fn(async () => ({})), commentLikeDelete: vi.fn(async () => ({})) }))

test('a tap likes a review or takes the like back, and a refused change is undone', async () => {
  useLoginStore().setUt('login')
  const card = mount(mGoodsCommentCard, { props: { commentId: 9, upNum: '12', requestedAt: 0 } })
  const like = card.get('.goods-comment-card__like')
  const likeCountAndState = () => [like.text(), like.attributes('aria-pressed')]

  await like.trigger('click')
  await flushPromises()
  // The card has the number 9 as its `commentId`, but the request must carry the string.
  expect(commentLike).toHaveBeenCalledExactlyOnceWith({ commentId: '9' })
  expect(likeCountAndState()).toEqual(['13', 'true'])

  // Only the next call is refused. The count must return to 13 and stay pressed, and the third tap
  // then succeeds with the default mock and gives 12.
  vi.mocked(commentLikeDelete).mockRejectedValueOnce({ code: '1' })
  await like.trigger('click')
  await flushPromises()
  expect(likeCountAndState()).toEqual(['13', 'true'])

  await like.trigger('click')
  await flushPromises()
  expect(likeCountAndState()).toEqual(['12', 'false'])
})

// Calendar days count, not hours: 23:00 to 01:00 is two hours but gives 1 day. From February 27 to
// March 2, 2026 is 3 days, as that February has 28.
test.each([
  ['2026-03-01 09:00:00', '2026-03-01 23:00:00', '当天追评'],
  ['2026-03-01 23:00:00', '2026-03-02 01:00:00', '1天后追评'],
  ['2026-02-27', '2026-03-02 08:00:00', '3天后追评'],
])('a review from %s with a follow-up at %s has the label %s', (createTime, addTime, label) => {
  expect(mount(mGoodsCommentCard, { props: { createTime, addTime, requestedAt: 0 } }).text()).toContain(label)
})

// A reply of 40 characters still shows in full, and one more makes it foldable.
test.each([
  [40, false],
  [41, true],
])('a store’s reply of %i characters can be unfolded: %s', (length, canUnfold) => {
  const card = mount(mGoodsCommentCard, { props: { replyContent: '好'.repeat(length), requestedAt: 0 } })
  expect(card.text().includes('展开')).toBe(canUnfold)
})

// The video comes before the pictures. Broken JSON, the text "null" and a missing `pic` all give
// an empty list instead of an error.
test.each([
  [{ videoUrl: 'v', videoCover: 'c', pic: '["a","b"]' }, ['v', 'a', 'b']],
  [{ pic: '["a"' }, []],
  [{ pic: 'null' }, []],
  [{}, []],
])('a review with %o shows the pictures and videos %j', (record, sources) => {
  expect(reviewMediaOf(record).map(({ src }) => src)).toEqual(sources)
})
