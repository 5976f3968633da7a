import type { PostComment } from '@/api/post-detail'
import type { Id } from '@/api/types'
import { buildTree, flattenTree } from '@/utils/misc'
import { sameId } from '@/utils/same-id'

/**
 * Comment with the time at which it was requested. Likes that the shopper has given after this time are missing in its
 * data.
 */
export type ShownComment = PostComment & { requestedAt: number }

/**
 * Whether the response to a new comment contains the comment. Some responses contain only the points that the comment
 * has earned.
 */
export const isCompleteComment = (added?: PostComment): added is PostComment =>
  !!(added?.id && added.content && added.nickname)

/** Reply with the name of the member to whom it replies. The name is empty if the reply is to the comment itself. */
export type ThreadReply = PostComment & { answeredName?: string }

/** Returns the replies to a comment in reading order: below each reply are the replies that answer it. */
export function repliesInReadingOrder(topId: Id, replies: PostComment[]): ThreadReply[] {
  const rows = replies.map((reply): ThreadReply => {
    const answeredId = reply.replyCommentId ?? topId
    const isDirect = sameId(answeredId, topId)
    return { ...reply, replyCommentId: answeredId, answeredName: isDirect ? '' : reply.replyNickname }
  })
  return flattenTree(buildTree(rows, 'id', 'children', 'replyCommentId', topId), 'id', 'children', 'replyCommentId')
}
