import type { PostComment } from '@/api/post-detail'
import type { Id } from '@/api/types'
import { buildTree, flattenTree } from '@/utils/misc'
import { sameId } from '@/utils/same-id'

/** Its likes are as the server knew them then. */
export type ShownComment = PostComment & { askedAt: number }

/** The answer to a new comment needn't tell more than the points that it earned. */
export const isRepeated = (added?: PostComment): added is PostComment =>
  !!(added?.id && added.content && added.nickname)

/** A reply with the name of the writer whom it answers, unless it answers the comment itself. */
export type ThreadReply = PostComment & { answeredName?: string }

/** The replies to a comment as they are read: each right after the one that it answers. */
export function threadOf(topId: Id, replies: PostComment[]): ThreadReply[] {
  const rows = replies.map((reply): ThreadReply => {
    const answeredId = reply.replyCommentId ?? topId
    const isDirect = sameId(answeredId, topId)
    return { ...reply, replyCommentId: answeredId, answeredName: isDirect ? '' : reply.replyNickname }
  })
  return flattenTree(buildTree(rows, 'id', 'children', 'replyCommentId', topId), 'id', 'children', 'replyCommentId')
}
