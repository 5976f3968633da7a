import { productAndSkuById, decideOnReview, orderReviews } from '../world'
import type { Section } from './section'

/** Reviews and follow-up reviews that are held back until the staff approves them. */
export const reviewsToApproveSection: Section = {
  title: '待审核评价',
  rows: () =>
    orderReviews
      .filter(({ isHeld, followUp }) => isHeld || followUp?.isHeld)
      .map((review) => ({
        id: review.id,
        cells: {
          商品: productAndSkuById(review.productId)!.product.name,
          内容: review.isHeld ? review.content : review.followUp!.content,
        },
        actions: { 发布: () => decideOnReview(review, true), 删除: () => decideOnReview(review, false) },
      })),
}
