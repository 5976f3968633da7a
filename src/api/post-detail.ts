import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { loadAfterChanges } from '@/utils/send-in-turn'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getList, getRecord, postRecord } from './requests'
import { withResponseFromRow, findByLatestRow, findByNewRow, findByRowMissingFromPage } from './find-outcome'
import { postInfo as postsOf, type PostInfo } from './post'
import type { Id, Paging } from './types'

/** A comment on a post, or a reply to a comment. */
export interface PostComment {
  id: Id
  content?: string
  /** Id of the author. 0 if the author's page no longer exists. */
  userId: Id
  nickname?: string
  headPicUrl?: string
  /** Time since the comment was written, such as "3分钟前". */
  timeStr?: string
  /** Whether the author of the post has written this comment. */
  isSelf?: boolean
  /** Number of likes, including the member's own. */
  likeCount?: number
  /** Whether the member likes the comment. */
  likeStatus?: boolean
  /** Id of the comment to which a reply belongs. */
  parentCommentId?: Id
  /** Id of the reply that this reply answers. Empty if this reply answers the comment itself. */
  replyCommentId?: Id
  replyNickname?: string
  /** The first reply to a comment, as a list. Replies don't have this field. */
  subList?: PostComment[]
}

interface CommentPlace {
  postId: Id
  /** Id of the comment to which a reply belongs. Missing for a comment on the post. */
  parentCommentId?: Id
}

interface CommentDraft extends CommentPlace {
  content: string
  /** Id of the comment or reply that is answered. Missing for a comment on the post. */
  replyCommentId?: Id
}

const root = '/api/frontapi/postdetail/post'

export const postDetailApi = {
  postInfo: (data: { id: Id }) =>
    loadAfterChanges(`post ${data.id}`, () => getRecord<PostInfo>(`${root}/info/get`, data)),
  /**
   * Deletes a post. `userId` is the author's, and isn't sent. After a lost response, the app looks for the post among
   * the author's posts.
   */
  postInfoDelete: ({ userId, ...data }: { id: Id; userId: Id }) =>
    sendOnce({
      name: `delete post ${data.id}`,
      record: `post ${data.id}`,
      send: (options) => minRequest.post(`${root}/info/delete`, data, options),
      ...findByRowMissingFromPage(async () => (await postsOf({ userId, page: 1, limit: 100 })).data, data.id),
    }),
  /** Returns the comments on a post, each with its first reply. */
  postComment: (data: Paging & { postId: Id }) => getList<PostComment>(`${root}/comment/list`, data),
  /**
   * Returns the replies to a comment, oldest first. A `filterFirst` of 1 leaves out the first reply, which has already
   * come with the comment.
   */
  postCommentSub: (data: Paging & { parentCommentId: Id; filterFirst: 0 | 1 }) =>
    getList<PostComment>(`${root}/comment/sub/list`, data),
  /**
   * Adds a comment or a reply. Returns it with the points won, or returns nothing if the text has to be approved first.
   */
  postCommentAdd(data: CommentDraft, ownId: () => Promise<Id>) {
    const { postId, content, parentCommentId, replyCommentId } = data
    let memberId: Id
    const isOwnComment = (row: PostComment) => sameId(row.userId, memberId)
    async function loadSiblingComments() {
      const request = parentCommentId ? loadRepliesTo(parentCommentId) : loadCommentsOn(postId)
      const [rows, id] = await Promise.all([request, ownId()])
      memberId = id
      return parentCommentId ? rows.filter((row) => isOwnComment(row) && repliesToSameComment(row)) : rows
    }
    const repliesToSameComment = (row: PostComment) => sameId(row.replyCommentId ?? row.parentCommentId, replyCommentId)
    const commentFinder = parentCommentId
      ? findByNewRow(loadSiblingComments)
      : findByLatestRow(loadSiblingComments, isOwnComment)
    return sendOnce({
      name: `comment on ${[postId, replyCommentId].filter(Boolean).join()}`,
      content,
      send: () => postRecord<PostComment & { point?: number }>(`${root}/comment/add`, data),
      ...withResponseFromRow(commentFinder, (row: PostComment) => ({ data: { ...row, point: 0 } })),
    })
  },
  /** Deletes a comment. Members can delete their own comments, and all comments on their own posts. */
  postCommentDelete: ({ postId, parentCommentId, ...data }: CommentPlace & { id: Id }) =>
    sendOnce({
      name: `delete comment ${data.id}`,
      send: () => minRequest.post(`${root}/comment/delete`, data),
      ...findByRowMissingFromPage(
        () => (parentCommentId ? loadRepliesTo(parentCommentId) : loadCommentsOn(postId)),
        data.id,
      ),
    }),
  postCommentLikeAdd: (data: { id: Id }) => postWithRetry(`${root}/comment/like/add`, data),
  postCommentLikeDelete: (data: { id: Id }) => postWithRetry(`${root}/comment/like/delete`, data),
  postCollectionAdd: (data: { postId: Id }) => postWithRetry(`${root}/collection/add`, data),
  postCollectionDelete: (data: { postId: Id }) => postWithRetry(`${root}/collection/delete`, data),
}

const loadRepliesTo = async (parentCommentId: Id) =>
  (await postDetailApi.postCommentSub({ page: 1, limit: 9999, parentCommentId, filterFirst: 0 })).data
const loadCommentsOn = async (postId: Id) => (await postDetailApi.postComment({ postId, page: 1, limit: 100 })).data
