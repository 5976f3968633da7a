/*
 * Tests `useCommentField` through its `text` and `send`, with toasts, the expired-login check and
 * tracking mocked. Each sending test queues one server reply, then checks the request, `onSent`,
 * the toast and what remains in the field. The login store is shared, so `beforeEach` makes member
 * 3 the shopper again.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { PostInfo } from '@/api/post'
import { postDetailApi, type PostComment } from '@/api/post-detail'
import { showToast } from '@/kit/feedback'
import { loadOwnId } from '@/shop/people/own-id'
import { awaitsNewLogin } from '@/router/expired-login'
import { useLoginStore } from '@/store/modules/login'
import { useCommentField } from './use-comment-field'

vi.mock('@/kit/feedback')
vi.mock('@/router/expired-login', () => ({ awaitsNewLogin: vi.fn() }))
vi.mock('@/utils/track', () => ({ userBehaviorTrackAjax: () => {} }))
/**
 * The spy falls back to the real request when no reply is queued, so a test that sends must queue
 * one first.
 */
const addRequest = vi.spyOn(postDetailApi, 'postCommentAdd')
const lastToast = () => vi.mocked(showToast).mock.lastCall?.[0].title
const post = { id: 7, createUserid: 1 } as PostInfo
const onSent = vi.fn()
const writeComment = (text: string, comment?: Partial<PostComment>) => {
  const commentField = useCommentField(() => ({ post, comment: comment as PostComment }), onSent)
  commentField.text = text
  return commentField
}
beforeEach(() => {
  vi.clearAllMocks()
  useLoginStore().member.id = 3
})

test('a comment is never sent empty and only once by a double tap, and then leaves the field', async () => {
  useLoginStore().member.id = '' // a comment can be sent even if the member's id is unknown
  await writeComment('  ').send()
  expect(addRequest).not.toHaveBeenCalled()

  const added = { point: 5 } as never
  addRequest.mockResolvedValueOnce({ code: '0', data: added })
  const commentField = writeComment(' 好看 ')
  // Both calls start before the reply arrives, so the second has to be dropped while the first is
  // under way.
  await Promise.all([commentField.send(), commentField.send()])
  expect(addRequest).toHaveBeenCalledExactlyOnceWith({ postId: 7, content: '好看' }, loadOwnId)
  expect(onSent).toHaveBeenCalledWith(added)
  expect([commentField.text, lastToast()]).toEqual(['', '评论成功，获得5积分奖励'])
})

test.each([null, {}])('a reply that awaits approval (response %j) shows a toast and leaves the field', async (data) => {
  addRequest.mockResolvedValueOnce({ code: '0', data: data as null })
  const written = writeComment('加微信', { id: 4, parentCommentId: 2 })
  await written.send()
  expect(addRequest).toHaveBeenCalledWith(
    { postId: 7, content: '加微信', parentCommentId: 2, replyCommentId: 4 },
    loadOwnId,
  )
  expect(onSent).toHaveBeenCalledWith(undefined)
  expect(lastToast()).toContain('已提交至后台运营人员审核')
  expect(written.text).toBe('')
})

test('a refused comment stays in its field, even if the field is closed and opened again', async () => {
  const refusal = { code: '599', message: '内容违规' }
  addRequest.mockRejectedValueOnce(refusal)
  await writeComment('不行', { id: 4 }).send()
  // Comment 4 has no parent here, so its own id fills both fields. With parent 2 in the test
  // above, they differ.
  expect(addRequest.mock.lastCall![0]).toMatchObject({ parentCommentId: 4, replyCommentId: 4 })
  expect([lastToast(), onSent.mock.calls]).toEqual(['内容违规', []])
  // A second field for the same post and comment finds the text, so it outlives the first field.
  expect(useCommentField(() => ({ post, comment: { id: 4 } as PostComment }), onSent).text).toBe('不行')
})

test('an unsent comment survives an expired login, but is hidden from other members and deleted by a logout', () => {
  const login = useLoginStore()
  const commentField = writeComment('登录后再发')
  login.logout()
  // The mock answers true once, so the logout at the end counts as a deliberate one.
  vi.mocked(awaitsNewLogin).mockReturnValueOnce(true)
  expect(commentField.text).toBe('登录后再发')
  // Reading as member 4 must hide the text without deleting it, since member 3 reads it
  // afterwards.
  const shown = [4, 3].map((id) => {
    login.member.id = id
    return commentField.text
  })
  expect(shown).toEqual(['', '登录后再发'])
  login.logout()
  expect(commentField.text).toBe('')
})
