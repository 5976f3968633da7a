import type { CommentShine, ProductComment } from '@/api/product'
import { needsLogin, defineAlternatives, paged, services, type Call } from '../../service'
import { consultsOf, dropRows, goodsOf, productOf, reviewLikes, reviewsOf, timeText, type Review } from '../../world'
import { inMs, threadRow } from './consult'

const shine = ({ pictures, video }: Pick<Review, 'pictures' | 'video'>): CommentShine | undefined =>
  pictures.length || video ? { pic: JSON.stringify(pictures), videoUrl: video } : undefined

export const attributesOf = ({ sku }: Pick<Review, 'sku'>) =>
  goodsOf(sku.id)!.product.options.map(({ name }, index) => ({ name, value: sku.values[index] }))

function reviewRow(call: Call, review: Review): ProductComment {
  const { id, buyer, sku, rate, content, createdAt, followUp, reply } = review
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
    mpAttr: JSON.stringify(attributesOf(review)),
    snsMerchantProductCommentShine: shine(review),
    followUpCommentList: followUp && [
      {
        createTime: timeText(followUp.createdAt),
        content: followUp.content,
        snsMerchantProductCommentShine: shine(followUp),
      },
    ],
    snsMpCommentReplyList: reply ? [{ replyContent: reply }] : undefined,
    up: likes.some(({ memberId }) => memberId === call.member?.id) ? 1 : 0,
    upNum: review.likes + likes.length,
  }
}

/** Returns the reviews of a product, or with `mpId` those of one variant. */
function found({ query }: Call) {
  const product = productOf(query.mainMpId ?? query.merchantProductId)
  const skuId = Number(query.mpId)
  const isAll = !skuId || skuId === product?.id
  return (product ? reviewsOf(product) : []).filter(({ sku }) => isAll || sku.id === skuId)
}

const hasFollowUp = ({ followUp }: Review) => !!followUp
const hasPicture = (review: Review) => !!shine(review) || !!(review.followUp && shine(review.followUp))

/** Adds 1 to the page number, since the app counts the pages of reviews from 0, and `pageOf` counts from 1. */
const fromZero = (query: Call['query']) => ({ ...query, page: Number(query.page ?? 0) + 1 })

const ownLikeIndex = ({ body, member }: Call) =>
  reviewLikes.findIndex(({ reviewId, memberId }) => reviewId === body.commentId && memberId === member?.id)

export const alternatives = defineAlternatives({
  'GET /social-web/frontapi/productcommentlist/product/comment/list'({ data }) {
    for (const row of data) {
      inMs(row)
      const media = row.snsMerchantProductCommentShine
      if (media) media.pic = JSON.parse(media.pic)
    }
  },
})

export default services({
  'GET /social-web/frontapi/productcommentlist/product/comment/list': (call) => {
    const { isAdd, hasPic } = call.query
    const rows = found(call)
      .filter((review) => !Number(isAdd) || hasFollowUp(review))
      .filter((review) => !Number(hasPic) || hasPicture(review))
    return paged(
      rows.map((review) => reviewRow(call, review)),
      fromZero(call.query),
    )
  },
  'GET /social-web/frontapi/productcommentlist/product/comment/statistic': (call) => {
    const rows = found(call)
    return [
      { key: 0, desc: '全部', count: rows.length },
      { key: 2, desc: '有图', count: rows.filter(hasPicture).length },
      { key: 1, desc: '追评', count: rows.filter(hasFollowUp).length },
    ]
  },
  /**
   * Returns the figures and questions for a product's page. `count` is the number of questions to the shop, `consult`
   * has the questions to other buyers.
   */
  'GET /social-web/frontapi/productcommentlist/product/comment/info/get': (call) => {
    const rows = found(call)
    const good = rows.filter(({ rate }) => rate > 3).length
    const product = productOf(call.query.merchantProductId)
    return {
      rate: { positiveRate: rows.length ? Math.round((100 * good) / rows.length) : undefined, total: rows.length },
      count: consultsOf(product?.id, 0).length,
      consult: { list: consultsOf(product?.id, 1).slice(0, 10).map(threadRow) },
    }
  },

  'POST /social-web/frontapi/mycomment/like/add': needsLogin((call) => {
    if (ownLikeIndex(call) < 0) reviewLikes.push({ reviewId: String(call.body.commentId), memberId: call.member.id })
  }),
  'POST /social-web/frontapi/mycomment/like/delete': needsLogin((call) => {
    const liked = reviewLikes[ownLikeIndex(call)]
    dropRows(reviewLikes, (row) => row === liked)
  }),
})
