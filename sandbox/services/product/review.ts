/*
 * Serves product reviews with their filter counts, the review figures of a product page, and the
 * likes that members give to reviews. The three read services start from the same selection of
 * reviews, so they agree on which product or variant is meant. Only the list then narrows it by
 * query flags, turns the reviews into rows and pages them. Likes sit in the shared `reviewLikes`
 * array: the like services change it, and the rows count from it on each request.
 */
import type { CommentShine, ProductComment } from '@/api/product'
import { needsLogin, defineAlternatives, pageResponse, defineServices, type Call } from '../../service'
import {
  publicQuestionsOf,
  dropRows,
  productAndSkuById,
  productById,
  reviewLikes,
  reviewsOf,
  timeText,
  type Review,
} from '../../world'
import { convertCreateTimeToMs, consultWithAnswersRow } from './consult'

/**
 * Returns `undefined` when there is neither a picture nor a video. The filter for reviews with
 * media relies on this, as it only tests whether a result exists. The pictures are sent as JSON
 * text, not as an array.
 */
const reviewMedia = ({ pictures, video }: Pick<Review, 'pictures' | 'video'>): CommentShine | undefined =>
  pictures.length || video ? { pic: JSON.stringify(pictures), videoUrl: video } : undefined

/**
 * Pairs option names with the variant's values by position: options Color and Size with values Red
 * and M give Color: Red and Size: M. Both lists must therefore keep the same order, and the
 * variant must still exist in the catalogue.
 */
export const variantAttributesOf = ({ sku }: Pick<Review, 'sku'>) =>
  productAndSkuById(sku.id)!.product.options.map(({ name }, index) => ({ name, value: sku.values[index] }))

function reviewRow(call: Call, review: Review): ProductComment {
  const { id, buyer, sku, rate, content, createdAt, followUp, reply } = review
  // Likes given in the sandbox are added to the review's own stored number: 12 stored likes and 2
  // rows here give an `upNum` of 14.
  const likes = reviewLikes.filter(({ reviewId }) => reviewId === id)
  return {
    id,
    mpId: sku.id,
    userImg: buyer.picture,
    userNickname: buyer.name,
    rate,
    content,
    createTime: timeText(createdAt),
    productColor: sku.values.join(' '),
    mpAttr: JSON.stringify(variantAttributesOf(review)),
    snsMerchantProductCommentShine: reviewMedia(review),
    followUpCommentList: followUp && [
      {
        createTime: timeText(followUp.createdAt),
        content: followUp.content,
        snsMerchantProductCommentShine: reviewMedia(followUp),
      },
    ],
    snsMpCommentReplyList: reply ? [{ replyContent: reply }] : undefined,
    up: likes.some(({ memberId }) => memberId === call.member?.id) ? 1 : 0,
    upNum: review.likes + likes.length,
  }
}

/** Returns the reviews of a product, or with `mpId` those of one variant. */
function requestedReviews({ query }: Call) {
  const product = productById(query.mainMpId ?? query.merchantProductId)
  const skuId = Number(query.mpId)
  // A missing or non-numeric `mpId` becomes NaN, which selects all variants, as does the id of the
  // product itself. An unknown product gives an empty list instead of an error.
  const isAll = !skuId || skuId === product?.id
  return (product ? reviewsOf(product) : []).filter(({ sku }) => isAll || sku.id === skuId)
}

const hasFollowUp = ({ followUp }: Review) => !!followUp
/**
 * Media in the follow-up counts as well, so a review whose first part is plain text can still
 * match.
 */
const hasPictureOrVideo = (review: Review) =>
  !!reviewMedia(review) || !!(review.followUp && reviewMedia(review.followUp))

/** Adds 1 to the page number, since the app counts the pages of reviews from 0, and `pageResponse` counts from 1. */
const withPageCountedFromOne = (query: Call['query']) => ({ ...query, page: Number(query.page ?? 0) + 1 })

/**
 * Returns -1 if the member hasn't liked the review.
 */
const ownLikeIndex = ({ body, member }: Call) =>
  reviewLikes.findIndex(({ reviewId, memberId }) => reviewId === body.commentId && memberId === member?.id)

export const alternatives = defineAlternatives({
  'GET /social-web/frontapi/productcommentlist/product/comment/list'({ data }) {
    for (const row of data) {
      convertCreateTimeToMs(row)
      const media = row.snsMerchantProductCommentShine
      // Undoes the `JSON.stringify` of `reviewMedia`, so that `pic` is an array in this form of
      // the response. The row is changed in place.
      if (media) media.pic = JSON.parse(media.pic)
    }
  },
})

export default defineServices({
  'GET /social-web/frontapi/productcommentlist/product/comment/list': (call) => {
    const { isAdd, hasPic } = call.query
    // The flags arrive as text. `Number` makes '0' and a missing flag alike falsy, which switches
    // that filter off; with both flags set, a review must pass both.
    const rows = requestedReviews(call)
      .filter((review) => !Number(isAdd) || hasFollowUp(review))
      .filter((review) => !Number(hasPic) || hasPictureOrVideo(review))
    return pageResponse(
      rows.map((review) => reviewRow(call, review)),
      withPageCountedFromOne(call.query),
    )
  },
  'GET /social-web/frontapi/productcommentlist/product/comment/statistic': (call) => {
    // Counts ignore `isAdd` and `hasPic`, so they stay the same whichever filter is chosen.
    const rows = requestedReviews(call)
    return [
      { key: 0, desc: '全部', count: rows.length },
      { key: 2, desc: '有图', count: rows.filter(hasPictureOrVideo).length },
      { key: 1, desc: '追评', count: rows.filter(hasFollowUp).length },
    ]
  },
  /**
   * Returns the review figures and the questions for a product's page. `count` is the number of questions to the shop,
   * `consult` contains the questions to other buyers.
   */
  'GET /social-web/frontapi/productcommentlist/product/comment/info/get': (call) => {
    const rows = requestedReviews(call)
    // Ratings of 4 and more are good. With 3 good reviews out of 4, the rate is 75; without
    // reviews it is `undefined`, which avoids a division by zero.
    const good = rows.filter(({ rate }) => rate > 3).length
    const product = productById(call.query.merchantProductId)
    return {
      rate: { positiveRate: rows.length ? Math.round((100 * good) / rows.length) : undefined, total: rows.length },
      count: publicQuestionsOf(product?.id, 0).length,
      consult: { list: publicQuestionsOf(product?.id, 1).slice(0, 10).map(consultWithAnswersRow) },
    }
  },

  'POST /social-web/frontapi/mycomment/like/add': needsLogin((call) => {
    // The lookup first makes a repeated like harmless: it adds no second row.
    if (ownLikeIndex(call) < 0) reviewLikes.push({ reviewId: String(call.body.commentId), memberId: call.member.id })
  }),
  'POST /social-web/frontapi/mycomment/like/delete': needsLogin((call) => {
    // Without a like the index is -1 and `liked` is `undefined`, which equals no row, so nothing
    // is removed.
    const liked = reviewLikes[ownLikeIndex(call)]
    dropRows(reviewLikes, (row) => row === liked)
  }),
})
