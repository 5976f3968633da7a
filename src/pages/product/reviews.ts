import { reviewTags } from '@/api/codes/product'
import type { ProductComment, ProductCommentQuery } from '@/api/product'
import { parseList } from '@/utils/request/json-text'

/** Returns the variant that was bought, such as "规格:颜色 红尺码 L". */
function boughtVariantText({ productColor, mpAttr }: ProductComment) {
  const attributes = parseList(mpAttr).map(({ name, value }) => [name, value].filter(Boolean).join(' '))
  return productColor || (attributes.length ? `规格:${attributes.join('')}` : '')
}

/** Returns the props for a review's card, which shows the first follow-up and the store's first reply. */
export function reviewCardProps(review: ProductComment & { requestedAt?: number }) {
  const { followUpCommentList, snsMpCommentReplyList } = review
  const followUp = followUpCommentList?.[0]
  return {
    commentId: review.id,
    userImg: review.userImg ?? undefined,
    userNickname: review.userNickname,
    rate: review.rate,
    content: review.content,
    createTime: review.createTime,
    productColor: boughtVariantText(review),
    snsMerchantProductCommentShine: review.snsMerchantProductCommentShine ?? undefined,
    addTime: followUp?.createTime,
    addContent: followUp?.content,
    addMpShinePicList: followUp?.snsMerchantProductCommentShine ?? undefined,
    replyContent: snsMpCommentReplyList?.[0]?.replyContent,
    up: !!review.up,
    upNum: review.upNum,
    requestedAt: review.requestedAt,
  }
}

/** Filters for the list of reviews, by the key of their tag. */
export const reviewFilters: Partial<Record<number, Pick<ProductCommentQuery, 'hasPic' | 'isAdd'>>> = {
  [reviewTags.all]: {},
  [reviewTags.withFollowUp]: { isAdd: 1 },
  [reviewTags.withPictures]: { hasPic: 1 },
}

/** Returns the number of reviews as a text. Numbers above 100 are rounded down, such as 350 to "300+". */
export function reviewCountText(raters?: number | string | null) {
  if (typeof raters !== 'number') return raters ?? ''
  if (raters <= 100) return String(raters)
  if (raters > 10_000) return `${Math.floor(raters / 10_000)}万+`
  const unit = raters < 1000 ? 100 : 1000
  return `${Math.floor(raters / unit) * unit}+`
}
