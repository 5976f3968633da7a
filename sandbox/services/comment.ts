/*
 * Lets members review the goods of their orders, add one follow-up to each review, and read a
 * single review in full. A new review passes from `ownOrder` and `linesToReview` through the
 * checks into the shared `orderReviews`, and is rewarded unless its text holds it back. Reading
 * goes through `findVisibleReview`, which gets the viewer's id to decide what they may see.
 */
import type { FollowUpDraft, Review, ReviewDraft, ReviewGoods, ReviewMedium } from '@/api/comment'
import { sameId } from '@/utils/same-id'
import { pictureRootPath } from '../pictures/picture-urls'
import { toList, needsLogin, refuse, defineServices, type Call, type MemberCall } from '../service'
import {
  productAndSkuById,
  linesToReview,
  containsBannedWord,
  nextId,
  now,
  orderReviews,
  reviewLikes,
  findVisibleReview,
  rewardReview,
  timeText,
  type Order,
  type OrderLine,
} from '../world'
import { ownOrder } from './own-order'
import { variantAttributesOf } from './product/review'

/** Returns a review that is shown on a product's page, or one that the member has written. */
function visibleReviewDetail({ query, member }: Call): Review {
  // A hidden review and a missing one give the same refusal, so the answer doesn't reveal that a
  // hidden one exists.
  const review = findVisibleReview(String(query.id), member?.id)
  if (!review) throw refuse('评价不存在或已删除')
  const { id, buyer, sku, rate, content, createdAt, followUp, reply, likes } = review
  const { product } = productAndSkuById(sku.id)!
  // These recorded likes are added to the review's own `likes`: 12 there and 3 here give an
  // `upNum` of 15. They also tell whether the viewer is among those who liked it.
  const liked = reviewLikes.filter(({ reviewId }) => reviewId === id)
  return {
    id,
    rate,
    content,
    createTime: timeText(createdAt),
    userImg: buyer.picture,
    userNickname: buyer.name,
    mpShinePicList: reviewMediaOf(review),
    addTime: followUp && timeText(followUp.createdAt),
    addContent: followUp?.content,
    addMpShinePicList: followUp && reviewMediaOf(followUp),
    commentReplys: reply ? [{ replyContent: reply }] : [],
    upNum: likes + liked.length,
    selfLike: liked.some(({ memberId }) => memberId === member?.id) ? 1 : 0,
    mpId: sku.id,
    mainMpId: product.id,
    mpName: product.name,
    mpPicUrl: sku.picture,
    mpAttr: JSON.stringify(variantAttributesOf(review)),
  }
}
/**
 * The video, if there is one, comes before the pictures. Reviews and follow-ups share this
 * function.
 */
const reviewMediaOf = ({ pictures, video }: { pictures: string[]; video?: string }): ReviewMedium[] => [
  ...(video ? [{ type: 'video' as const, url: video }] : []),
  ...pictures.map((url) => ({ type: 'img' as const, url })),
]

export const reviewGoodsRow = ({ code }: Order, { id, productId, skuId, name, picture }: OrderLine): ReviewGoods => ({
  orderCode: code,
  soItemId: id,
  mainMpId: productId,
  productCname: name,
  productPicPath: picture,
  attributes: variantAttributesOf({ sku: productAndSkuById(skuId)!.sku! }),
})

const maxCharacters = 500
/**
 * A missing text becomes an empty one, and a long text is cut, not refused. The length counts
 * UTF-16 units, so 300 times '🍳' is cut to 250.
 */
const limitText = (content: unknown) => String(content ?? '').slice(0, maxCharacters)

/** Keeps only pictures and videos that were uploaded here, since other URLs could lead anywhere. */
const uploadedMediaOf = (media: unknown): ReviewMedium[] =>
  (Array.isArray(media) ? (media as Partial<ReviewMedium>[]) : [])
    .filter(({ url }) => String(url).startsWith(`${pictureRootPath}upload/`))
    .slice(0, 9)
    .map(({ type, url }) => ({ type: type === 'video' ? 'video' : 'img', url: String(url) }))

function readStars(rate: unknown) {
  // The text '4' passes as 4, while 0, 6, 4.5 and a missing rating, which becomes NaN, are
  // refused.
  const stars = Number(rate)
  if (!Number.isInteger(stars) || stars < 1 || stars > 5) throw refuse('请对所有商品进行评分')
  return stars
}

/** Saves the reviews of one or more goods of an order. If one review is invalid, none is saved. */
function addReviews(call: MemberCall) {
  const { orderCode, userMPCommentList = [] } = call.body as Partial<ReviewDraft>
  const order = ownOrder(call, orderCode)
  const unreviewedLines = linesToReview(order)
  // All drafts are checked before the loop below saves the first one, so a refusal here leaves
  // `orderReviews` unchanged.
  const written = userMPCommentList.map((draft) => {
    const line = unreviewedLines.find(({ id }) => sameId(id, draft.soItemId))
    if (!line) throw refuse('该商品已评价')
    return { draft, line, rate: readStars(draft.rate), content: limitText(draft.content) }
  })
  if (!written.length) throw refuse('请选择要评价的商品')
  // `unreviewedLines` doesn't shrink during the checks, so two drafts for one line both find it.
  // The set then holds 1 line for 2 drafts, and the request is refused.
  if (new Set(written.map(({ line }) => line)).size < written.length) throw refuse('该商品已评价')
  for (const { draft, line, rate, content } of written) {
    // `nextId` gets the list itself, so each review must be pushed before the id of the next one
    // is requested.
    const review = {
      id: nextId(orderReviews),
      memberId: call.member.id,
      orderCode: order.code,
      lineId: line.id,
      productId: line.productId,
      skuId: line.skuId,
      rate,
      content,
      media: uploadedMediaOf(draft.mpcPicList),
      isNamed: Number(draft.isHideUserName) === 1,
      createdAt: now(),
      isHeld: containsBannedWord(content),
    }
    orderReviews.push(review)
    // A held review is saved, too, but earns no reward at this point.
    if (!review.isHeld) rewardReview(review)
  }
  // One banned word in any of the texts sets the flag for the whole request, although all the
  // reviews are saved.
  return { hasSensitiveWord: written.some(({ content }) => containsBannedWord(content)) ? 1 : 0 }
}

function addFollowUp({ body, member }: MemberCall) {
  const { mpCommentId, addContent, addShinePicList } = body as Partial<FollowUpDraft>
  // Matching the member as well means that nobody can follow up on another person's review.
  const review = orderReviews.find(({ id, memberId }) => sameId(id, mpCommentId) && memberId === member.id)
  if (!review) throw refuse('评价不存在或已删除')
  if (review.followUp) throw refuse('您已经追评过了')
  const content = limitText(addContent)
  // The check sees the shortened text, so 500 spaces followed by words are refused as empty.
  if (!content.trim()) throw refuse('请填写追评信息')
  const isHeld = containsBannedWord(content)
  // The follow-up has its own `isHeld`, so holding it back doesn't change that of the review.
  review.followUp = { content, media: uploadedMediaOf(addShinePicList), createdAt: now(), isHeld }
  return { hasSensitiveWord: isHeld ? 1 : 0 }
}

export default defineServices({
  'GET /social-web/frontapi/mycomment/comment/get': visibleReviewDetail,
  'GET /social-web/frontapi/mycomment/publish/goods/list': needsLogin((call) => {
    const order = ownOrder(call, call.query.orderCode)
    return linesToReview(order).map((line) => reviewGoodsRow(order, line))
  }),
  'GET /social-web/frontapi/mycomment/republish/goods/list': needsLogin((call) => {
    const order = ownOrder(call, call.query.orderCode)
    const wanted = toList(call.query.id)
    // Without requested ids, all reviews of the order that lack a follow-up are returned.
    // Otherwise, the ids are compared as text.
    return orderReviews
      .filter(({ orderCode, followUp }) => orderCode === order.code && !followUp)
      .filter(({ id }) => !wanted.length || wanted.includes(String(id)))
      .map((review) => ({
        ...reviewGoodsRow(
          order,
          order.lines.find(({ id }) => id === review.lineId)!,
        ),
        id: review.id,
        rate: review.rate,
      }))
  }),
  'POST /social-web/frontapi/mycomment/publish/add': needsLogin(addReviews),
  'POST /social-web/frontapi/mycomment/republish/add': needsLogin(addFollowUp),
})
