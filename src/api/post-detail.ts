import { minRequest } from '@/utils/request/min-request'
import { sameId } from '@/utils/same-id'
import { postAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord, postRecord } from './ask'
import { answeredAs, byLatestRow, byNewRow, byRowGoneFromPage } from './has-arrived'
import { postInfo as postsOf, type PostInfo } from './post'
import type { Id, Paging } from './types'

/** A comment on a post, or a reply to one. */
export interface PostComment {
  id: Id
  content?: string
  /** Who wrote it; 0 when they have no page any more. */
  userId: Id
  nickname?: string
  headPicUrl?: string
  /** How long ago, as "3分钟前". */
  timeStr?: string
  /** The post's author wrote it. */
  isSelf?: boolean
  /** With the member's own like. */
  likeCount?: number
  /** The member likes it. */
  likeStatus?: boolean
  /** The comment under which a reply stands. */
  parentCommentId?: Id
  /** The reply that this one answers; empty when it answers the comment itself. */
  replyCommentId?: Id
  replyNickname?: string
  /** Of a comment: its first reply. */
  subList?: PostComment[]
}

interface CommentPlace {
  postId: Id
  /** A reply's: the comment under which it stands. */
  parentCommentId?: Id
}

interface CommentDraft extends CommentPlace {
  content: string
  /** A reply's: what it answers. */
  replyCommentId?: Id
}

const root = '/api/frontapi/postdetail/post'

export const postDetailApi = {
  postInfo: (data: { id: Id }) => getRecord<PostInfo>(`${root}/info/get`, data),
  /** `userId` is the author's. */
  postInfoDelete: ({ userId, ...data }: { id: Id; userId: Id }) =>
    sendOnce({
      name: `delete post ${data.id}`,
      send: () => minRequest.post(`${root}/info/delete`, data),
      ...byRowGoneFromPage(async () => (await postsOf({ userId, page: 1, limit: 100 })).data, data.id),
    }),
  /** The comments on the post, each with its first reply. */
  postComment: (data: Paging & { postId: Id }) => getList<PostComment>(`${root}/comment/list`, data),
  /** The replies under a comment; `filterFirst` 1 leaves out the one that has come with it. */
  postCommentSub: (data: Paging & { parentCommentId: Id; filterFirst: 0 | 1 }) =>
    getList<PostComment>(`${root}/comment/sub/list`, data),
  /**
   * Answers the comment with the points won, or nothing when it is held for review. After a lost answer, what counts is a
   * new comment of the member's own in the same place.
   */
  postCommentAdd(data: CommentDraft, ownId: () => Promise<Id>) {
    const { postId, content, parentCommentId, replyCommentId } = data
    let own: Id
    const isOwn = (row: PostComment) => sameId(row.userId, own)
    async function commentsBeside() {
      const asked = parentCommentId ? repliesTo(parentCommentId) : commentsOn(postId)
      const [rows, id] = await Promise.all([asked, ownId()])
      own = id
      return parentCommentId ? rows.filter((row) => isOwn(row) && isAnswer(row)) : rows
    }
    const isAnswer = (row: PostComment) => sameId(row.replyCommentId ?? row.parentCommentId, replyCommentId)
    const way = parentCommentId ? byNewRow(commentsBeside) : byLatestRow(commentsBeside, isOwn)
    return sendOnce({
      name: `comment on ${[postId, replyCommentId].filter(Boolean).join()}`,
      content,
      send: () => postRecord<PostComment & { point?: number }>(`${root}/comment/add`, data),
      ...answeredAs(way, (row: PostComment) => ({ data: { ...row, point: 0 } })),
    })
  },
  /** The member's own, and what others have written under the member's post. */
  postCommentDelete: ({ postId, parentCommentId, ...data }: CommentPlace & { id: Id }) =>
    sendOnce({
      name: `delete comment ${data.id}`,
      send: () => minRequest.post(`${root}/comment/delete`, data),
      ...byRowGoneFromPage(() => (parentCommentId ? repliesTo(parentCommentId) : commentsOn(postId)), data.id),
    }),
  postCommentLikeAdd: (data: { id: Id }) => postAgain(`${root}/comment/like/add`, data),
  postCommentLikeDelete: (data: { id: Id }) => postAgain(`${root}/comment/like/delete`, data),
  postCollectionAdd: (data: { postId: Id }) => postAgain(`${root}/collection/add`, data),
  postCollectionDelete: (data: { postId: Id }) => postAgain(`${root}/collection/delete`, data),
}

const repliesTo = async (parentCommentId: Id) =>
  (await postDetailApi.postCommentSub({ page: 1, limit: 9999, parentCommentId, filterFirst: 0 })).data
const commentsOn = async (postId: Id) => (await postDetailApi.postComment({ postId, page: 1, limit: 100 })).data
