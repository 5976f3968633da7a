import type { JsonText } from '@/utils/request/json-text'
import { sameId } from '@/utils/same-id'
import { postWithRetry, sendOnce } from '@/utils/sending'
import { getList, getRecord, postRecord } from './requests'
import type { ReviewRow } from './comment-center'
import { getProductCommentList, type BoughtAttribute } from './product'
import type { Id } from './types'

export interface ReviewMedium {
  type: 'img' | 'video'
  url: string
}

/** Kinds of texts about a product: the review, or the follow-up that is added to it later. */
export const reviewKinds = { review: 1, followUp: 2 } as const

export interface Review {
  id: Id
  /** Number of stars, from 1 to 5. All other ratings have the same range. */
  rate: number
  content?: string
  createTime?: string
  userImg?: string
  userNickname?: string
  mpShinePicList?: ReviewMedium[]
  /** Time of the follow-up, a text that the buyer has added to the review later. Missing if there is no follow-up. */
  addTime?: string
  /** Text of the follow-up. */
  addContent?: string
  /** Pictures and videos of the follow-up. */
  addMpShinePicList?: ReviewMedium[]
  /** Replies of the shop. The review's page shows only the first. */
  commentReplys?: { replyContent?: string }[]
  /** Number of likes, including the member's. */
  upNum?: number
  /** 1 if the member likes the review. */
  selfLike?: number
  /** Id of the variant that was bought. */
  mpId: Id
  /** Id of the product that the variant belongs to. The same as `mpId` for goods without variants. */
  mainMpId: Id
  mpName?: string
  mpPicUrl?: string
  mpAttr?: JsonText<BoughtAttribute[]>
}

/** A product that the member can review, with its order line. For a follow-up, `id` is the review's id. */
export interface ReviewGoods extends Omit<ReviewRow, 'storeId' | 'storeName'> {
  /** Id of the product, not of the variant. */
  mainMpId: Id
}

export interface ReviewGoodsQuery {
  orderCode: string
  /**
   * Id of the store. If an order from several stores is reviewed as a whole, the app sends only the first store's id.
   * The service must then return the goods of all stores.
   */
  storeId: Id
  /** Ids of the order lines, joined by commas. Missing means all lines. */
  soItemId?: Id
  /** Id of the review that gets a follow-up. */
  id?: Id
  /** Kind of text to write: one of `reviewKinds`. */
  type?: Id
}

export interface ProductReview {
  rate: number
  content?: string
  /** 1 shows the member's name, 0 hides it. The field's name says the opposite. */
  isHideUserName: number
  mpcPicList: ReviewMedium[]
  /** Always empty. The order is identified by its `orderCode`. */
  orderId: Id
  orderCode: string
  /** Id of the order line, which also identifies the product. */
  soItemId: Id
  mainMpId: Id
}

export interface ReviewDraft extends ReviewGoodsQuery {
  userMPCommentList: ProductReview[]
  /** Ratings of the store in stars: `rate` for its goods, the others for delivery and service. */
  storeComment: { rate: number; logisticsRate: number; serviceRate: number }
}

export interface FollowUpDraft {
  mpCommentId: Id
  addContent: string
  addShinePicList: ReviewMedium[]
}

/**
 * What the service returns when reviews or a follow-up are sent. `hasSensitiveWord` is 1 if one of the texts needs an
 * approval first.
 */
type ReviewResponse = { hasSensitiveWord: number }
/**
 * Returns whether a review still waits for approval: until then, it is missing from the product's reviews. With an
 * `isAdd` of 1, returns the same for the review's follow-up.
 */
async function awaitsApproval({ id, mainMpId }: Pick<ReviewGoods, 'id' | 'mainMpId'>, filter?: { isAdd: number }) {
  if (id == null) return false // a review can't be looked up without its id
  const { data } = await getProductCommentList({ mainMpId, ...filter, page: 0, limit: 100 })
  return !data.some((review) => sameId(review.id, id))
}

/**
 * Returns a published review, or any of the member's own reviews. An own review contains its follow-up even if the
 * follow-up still has to be approved.
 */
export const comment = (data: { id: Id }) => getRecord<Review>('/social-web/frontapi/mycomment/comment/get', data)
/** Returns the goods of an order that the member can review, but hasn't reviewed yet. */
export const commentInit = (data: ReviewGoodsQuery) =>
  getList<ReviewGoods>('/social-web/frontapi/mycomment/publish/goods/list', data)
/** Returns the reviewed goods of an order that can get a follow-up. */
export const republishInit = (data: ReviewGoodsQuery) =>
  getList<ReviewGoods>('/social-web/frontapi/mycomment/republish/goods/list', data)
/** Sends reviews. The service saves all of them or none. */
export const commentAdd = (data: ReviewDraft) => {
  const { userMPCommentList: reviews, storeComment, ...order } = data
  const isInRequest = ({ soItemId }: ReviewGoods) => reviews.some((review) => sameId(review.soItemId, soItemId))
  return sendOnce({
    name: `review ${reviews.map(({ soItemId }) => soItemId).join()}`,
    resultPage: 'MyCommentCenter',
    content: { reviews, storeComment },
    send: () => postRecord<ReviewResponse>('/social-web/frontapi/mycomment/publish/add', data),
    async find() {
      if ((await commentInit(order)).data.some(isInRequest)) return
      const written = (await republishInit(order)).data.filter(isInRequest)
      const areAwaitingApproval = await Promise.all(written.map((review) => awaitsApproval(review)))
      return { data: { hasSensitiveWord: Number(areAwaitingApproval.includes(true)) } }
    },
    earlierMessage: '您上次的评价已提交',
  })
}
/** Adds a follow-up to a review. */
export const commentUpdate = (data: FollowUpDraft) =>
  sendOnce({
    name: `follow-up ${data.mpCommentId}`,
    resultPage: 'MyCommentCenter',
    content: data,
    send: () => postRecord<ReviewResponse>('/social-web/frontapi/mycomment/republish/add', data),
    async find() {
      const { data: review } = await comment({ id: data.mpCommentId })
      return !!review?.addTime && { data: { hasSensitiveWord: Number(await awaitsApproval(review, { isAdd: 1 })) } }
    },
    earlierMessage: '您上次的追评已提交',
  })
export const commentLike = (data: { commentId: string }) =>
  postWithRetry('/social-web/frontapi/mycomment/like/add', data)
export const commentLikeDelete = (data: { commentId: string }) =>
  postWithRetry('/social-web/frontapi/mycomment/like/delete', data)
