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

/** What is written now. */
export const reviewKinds = { review: 1, followUp: 2 } as const

export interface Review {
  id: Id
  /** 1 to 5 stars, as all of them. */
  rate: number
  content?: string
  createTime?: string
  userImg?: string
  userNickname?: string
  mpShinePicList?: ReviewMedium[]
  /** The follow-up: a time says that there is one. */
  addTime?: string
  addContent?: string
  addMpShinePicList?: ReviewMedium[]
  /** What the shop answers. */
  commentReplys?: { replyContent?: string }[]
  /** How many like it, with the member. */
  upNum?: number
  /** 1 when the member likes it. */
  selfLike?: number
  /** The variant that was bought, and its series; the same for goods without variants. */
  mpId: Id
  mainMpId: Id
  mpName?: string
  mpPicUrl?: string
  mpAttr?: JsonText<BoughtAttribute[]>
}

/** For a follow-up its `id` is the review's: without it only the first one can have one. */
export interface ReviewGoods extends Omit<ReviewRow, 'storeId' | 'storeName'> {
  /** The product, or the series of a variant. */
  mainMpId: Id
}

export interface ReviewGoodsQuery {
  orderCode: string
  /** The first store of an order of several: the goods of all are meant. */
  storeId: Id
  /** Order lines, joined by ",": without them all. */
  soItemId?: Id
  /** The review that the follow-up is for. */
  id?: Id
  /** One of `reviewKinds`. */
  type?: Id
}

export interface ProductReview {
  rate: number
  content?: string
  /** In spite of its name 1: the name is shown, and 0: it isn't. */
  isHideUserName: number
  mpcPicList: ReviewMedium[]
  /** Empty: `orderCode` tells. */
  orderId: Id
  orderCode: string
  /** It tells the product, too. */
  soItemId: Id
  mainMpId: Id
}

export interface ReviewDraft extends ReviewGoodsQuery {
  userMPCommentList: ProductReview[]
  /** In stars; `rate` is for the goods on the whole. */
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

/** The member's own review with its follow-up, held or not, or anybody's that is published. */
export const comment = (data: { id: Id }) => getRecord<Review>('/social-web/frontapi/mycomment/comment/get', data)
/** What can be reviewed of an order. */
export const commentInit = (data: ReviewGoodsQuery) =>
  getList<ReviewGoods>('/social-web/frontapi/mycomment/publish/goods/list', data)
/** The reviewed goods of an order that can have a follow-up. */
export const republishInit = (data: ReviewGoodsQuery) =>
  getList<ReviewGoods>('/social-web/frontapi/mycomment/republish/goods/list', data)
/** Takes all reviews that it brings, or none. */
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
