import { minRequest } from '@/utils/request/min-request'
import { postAgain, sendOnce } from '@/utils/sending'
import type { ReviewRow } from './comment-center'
import type { Id } from './types'

export interface ReviewMedium {
  type: string
  url: string
}

export interface Review {
  id: Id
  rate: number
  content: string
  createTime: string
  userImg?: string
  userNickname?: string
  mpShinePicList?: ReviewMedium[]
  /** The follow-up. */
  addTime?: string
  addContent?: string
  addMpShinePicList?: ReviewMedium[]
  commentReplys?: { replyContent: string }[]
  upNum?: number
  /** 1 when the member likes it. */
  selfLike?: number
  mpId: Id
  mainMpId: Id
  mpName: string
  mpPicUrl: string
  /** JSON text: a list of `name` and `value`. */
  mpAttr?: string
}

/** With the `id` of the review that a follow-up would belong to. */
export interface ReviewGoods extends Omit<ReviewRow, 'storeId' | 'storeName'> {
  mainMpId: Id
}

export interface ReviewGoodsQuery {
  orderCode: string
  storeId: Id
  soItemId?: Id
  id?: Id
  type?: Id
}

export interface ProductReview {
  rate: number
  content: string
  isHideUserName: number
  mpcPicList: ReviewMedium[]
  orderId: Id
  orderCode: string
  soItemId: Id
  mainMpId: Id
}

export interface ReviewDraft extends ReviewGoodsQuery {
  userMPCommentList: ProductReview[]
  storeComment: { rate: number; logisticsRate: number; serviceRate: number }
}

export interface FollowUpDraft {
  mpCommentId: Id
  addContent: string
  addShinePicList: ReviewMedium[]
}

/** 1: the text is held until the back office has checked it. */
type ReviewAnswer = { hasSensitiveWord: number }
/** Which nobody tells of a review whose answer got lost. */
const unchecked: ReviewAnswer = { hasSensitiveWord: 0 }

/** One of the member's reviews. */
export const comment = (data: { id: Id }) => minRequest.get<Review>('/social-web/frontapi/mycomment/comment/get', data)
/** What can be reviewed of an order. */
export const commentInit = (data: ReviewGoodsQuery) =>
  minRequest.get<ReviewGoods[]>('/social-web/frontapi/mycomment/publish/goods/list', data)
/** The reviewed goods of an order that can have a follow-up. */
export const republishInit = (data: ReviewGoodsQuery) =>
  minRequest.get<ReviewGoods[]>('/social-web/frontapi/mycomment/republish/goods/list', data)
export const commentAdd = (data: ReviewDraft) => {
  const { userMPCommentList: reviews, storeComment: _, ...order } = data
  const isReviewed = ({ soItemId }: ReviewGoods) =>
    reviews.some((review) => String(review.soItemId) === String(soItemId))
  return sendOnce({
    name: `review ${reviews.map(({ soItemId }) => soItemId).join()}`,
    send: () => minRequest.post<ReviewAnswer>('/social-web/frontapi/mycomment/publish/add', data),
    find: async () => !(await commentInit(order)).data?.some(isReviewed) && { data: unchecked },
  })
}
/** Adds a follow-up to a review. */
export const commentUpdate = (data: FollowUpDraft) =>
  sendOnce({
    name: `follow-up ${data.mpCommentId}`,
    send: () => minRequest.post<ReviewAnswer>('/social-web/frontapi/mycomment/republish/add', data),
    find: async () => !!(await comment({ id: data.mpCommentId })).data.addTime && { data: unchecked },
  })
export const commentLike = (data: { commentId: string }) => postAgain('/social-web/frontapi/mycomment/like/add', data)
export const commentLikeDelete = (data: { commentId: string }) =>
  postAgain('/social-web/frontapi/mycomment/like/delete', data)
