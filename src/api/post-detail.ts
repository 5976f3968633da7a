import { minRequest } from '@/utils/request/min-request'
import type { PostInfo } from './post'
import type { Id, Paging } from './types'

/** A comment on a post, or a reply to one. */
export interface PostComment {
  id: Id
  content: string
  userId: Id
  nickname: string
  headPicUrl?: string
  timeStr: string
  /** The post's author wrote it. */
  isSelf?: boolean
  likeCount?: number
  likeStatus?: boolean
  /** 1: held for review, and seen by nobody but its writer. */
  auditStatus?: number
  /** The comment under which a reply stands; 0 for a comment. */
  parentCommentId?: Id
  /** The reply that this one answers; empty when it answers the comment itself. */
  replyCommentId?: Id
  replyNickname?: string
  /** Of a comment: its first reply. */
  subList?: PostComment[]
}

const root = '/api/frontapi/postdetail/post'

export const postDetailApi = {
  postInfo: (data: { id: Id }) => minRequest.get<PostInfo>(`${root}/info/get`, data),
  postInfoDelete: (data: { id: Id }) => minRequest.post(`${root}/info/delete`, data),
  /** The comments on the post, each with its first reply. */
  postComment: (data: Paging & { postId: Id }) => minRequest.get<PostComment[]>(`${root}/comment/list`, data),
  /** The replies under a comment; `filterFirst` 1 leaves out the one that has come with it. */
  postCommentSub: (data: Paging & { parentCommentId: Id; filterFirst: 0 | 1 }) =>
    minRequest.get<PostComment[]>(`${root}/comment/sub/list`, data),
  /** Answers nothing when it is held for review, and refuses with "599" what can't be published. */
  postCommentAdd: (data: { postId: Id; content: string; parentCommentId?: Id; replyCommentId?: Id }) =>
    minRequest.post<(PostComment & { point?: number }) | null>(`${root}/comment/add`, data),
  postCommentDelete: (data: { id: Id }) => minRequest.post(`${root}/comment/delete`, data),
  postCommentLikeAdd: (data: { id: Id }) => minRequest.post(`${root}/comment/like/add`, data),
  postCommentLikeDelete: (data: { id: Id }) => minRequest.post(`${root}/comment/like/delete`, data),
  postCollectionAdd: (data: { postId: Id }) => minRequest.post(`${root}/collection/add`, data),
  postCollectionDelete: (data: { postId: Id }) => minRequest.post(`${root}/collection/delete`, data),
}
