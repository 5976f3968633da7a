/*
 * Checks that `repliesInReadingOrder` puts a flat list of replies into reading order, and names
 * the answered member for replies to other replies.
 */
import { expect, test } from 'vitest'
import type { PostComment } from '@/api/post-detail'
import { repliesInReadingOrder } from './thread'

const makeReply = (id: number, replyCommentId: number | '' = '', replyNickname = '') =>
  ({ id, parentCommentId: 1, replyCommentId, replyNickname }) as PostComment

test('each reply is listed after the one that it answers, and stays if that one is deleted', () => {
  // Reply 7 answers 99, which isn't in the list, yet it has to appear.
  const replies = [
    makeReply(2),
    makeReply(3),
    makeReply(4, 2, '阿宁'),
    makeReply(5, 4, '小满'),
    makeReply(6, 3, '小鹿'),
    makeReply(7, 99, '路人'),
  ]
  const readingOrder = repliesInReadingOrder('1', replies).map(({ id, answeredName }) => [id, answeredName])
  expect(readingOrder).toEqual([
    [2, ''],
    [4, '阿宁'],
    [5, '小满'],
    [3, ''],
    [6, '小鹿'],
    [7, '路人'],
  ])
})
