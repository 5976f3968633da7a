import type { JsonText } from '@/utils/request/json-text'
import { sameId } from '@/utils/same-id'
import { postAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord, postRecord } from './ask'
import type { ReviewRow } from './comment-center'
import { getProductCommentList, type BoughtAttribute } from './product'
import type { Id } from './types'

export interface ReviewMedium {
  type: 'img' | 'video'
  url: string
}

export interface Review {
  id: Id
  rate: number
  content?: string
  createTime?: string
  userImg?: string
  userNickname?: string
  mpShinePicList?: ReviewMedium[]
  /** The follow-up. */
  addTime?: string
  addContent?: string
  addMpShinePicList?: ReviewMedium[]
  commentReplys?: { replyContent?: string }[]
  upNum?: number
  /** 1 when the member likes it. */
  selfLike?: number
  mpId: Id
  mainMpId: Id
  mpName?: string
  mpPicUrl?: string
  mpAttr?: JsonText<BoughtAttribute[]>
}

/** Some services name with it the review that a follow-up would belong to (`id`). */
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
  content?: string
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
/** What is held doesn't stand with the product. */
async function isHeld({ id, mainMpId }: Pick<ReviewGoods, 'id' | 'mainMpId'>, filter?: { isAdd: number }) {
  if (id == null) return false // nobody knows
  const { data } = await getProductCommentList({ mainMpId, ...filter, page: 0, limit: 100 })
  return !data.some((review) => sameId(review.id, id))
}

/** One of the member's reviews. */
export const comment = (data: { id: Id }) => getRecord<Review>('/social-web/frontapi/mycomment/comment/get', data)
/** What can be reviewed of an order. */
export const commentInit = (data: ReviewGoodsQuery) =>
  getList<ReviewGoods>('/social-web/frontapi/mycomment/publish/goods/list', data)
/** The reviewed goods of an order that can have a follow-up. */
export const republishInit = (data: ReviewGoodsQuery) =>
  getList<ReviewGoods>('/social-web/frontapi/mycomment/republish/goods/list', data)
export const commentAdd = (data: ReviewDraft) => {
  const { userMPCommentList: reviews, storeComment: _, ...order } = data
  const isSent = ({ soItemId }: ReviewGoods) => reviews.some((review) => sameId(review.soItemId, soItemId))
  return sendOnce({
    name: `review ${reviews.map(({ soItemId }) => soItemId).join()}`,
    place: 'MyCommentCenter',
    send: () => postRecord<ReviewAnswer>('/social-web/frontapi/mycomment/publish/add', data),
    async find() {
      if ((await commentInit(order)).data.some(isSent)) return
      const written = (await republishInit(order)).data.filter(isSent)
      const areHeld = await Promise.all(written.map((review) => isHeld(review)))
      return { data: { hasSensitiveWord: Number(areHeld.includes(true)) } }
    },
  })
}
/** Adds a follow-up to a review. */
export const commentUpdate = (data: FollowUpDraft) =>
  sendOnce({
    name: `follow-up ${data.mpCommentId}`,
    place: 'MyCommentCenter',
    send: () => postRecord<ReviewAnswer>('/social-web/frontapi/mycomment/republish/add', data),
    async find() {
      const { data: review } = await comment({ id: data.mpCommentId })
      return !!review?.addTime && { data: { hasSensitiveWord: Number(await isHeld(review, { isAdd: 1 })) } }
    },
  })
export const commentLike = (data: { commentId: string }) => postAgain('/social-web/frontapi/mycomment/like/add', data)
export const commentLikeDelete = (data: { commentId: string }) =>
  postAgain('/social-web/frontapi/mycomment/like/delete', data)
