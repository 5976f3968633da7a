import { expect, test } from 'vitest'
import type { PostComment } from '@/api/post-detail'
import { threadOf } from './thread'

const reply = (id: number, replyCommentId: number | '' = '', replyNickname = '') =>
  ({ id, parentCommentId: 1, replyCommentId, replyNickname }) as PostComment

test('each reply is listed after the one that it answers, and stays if that one is deleted', () => {
  const replies = [
    reply(2),
    reply(3),
    reply(4, 2, '阿宁'),
    reply(5, 4, '小满'),
    reply(6, 3, '小鹿'),
    reply(7, 99, '路人'),
  ]
  const read = threadOf('1', replies).map(({ id, answeredName }) => [id, answeredName])
  expect(read).toEqual([
    [2, ''],
    [4, '阿宁'],
    [5, '小满'],
    [3, ''],
    [6, '小鹿'],
    [7, '路人'],
  ])
})
