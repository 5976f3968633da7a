/*
 * Supplies the reviews of a product from two sources, generated demo reviews and those that
 * members wrote for their orders, both brought into the form `Review`. The product's `commentNum`
 * and `goodRate` determine how many demo reviews there are and how many are bad, so the list
 * agrees with the figures shown. Members' reviews are added on top, both in the list and in the
 * figures. A lookup by id tries members' reviews first and then the demo ones.
 */
import { day, now } from '../tools/clock'
import type { ReviewMedium } from '@/api/comment'
import { productAndSkuById, type Product, type Sku } from '../goods/goods'
import { seededRandom, seededInteger, seededPick } from '../tools/seeded-random'
import { table } from '../tools/table'
import { memberById } from '../member/members'
import { orderReviews, type OrderReview } from '../order/order-reviews'
import { demoBuyerFor, maskName, type Buyer } from './buyers'
import { themeOf } from './post-texts'
import { additions, apologies, followUps, generalPraise, grumbles, praiseByTheme, thanks } from './review-texts'

export interface Review {
  /**
   * Product id and index for a demo review, such as '12-3', or the plain number of a member's
   * review. The hyphen keeps the two from clashing.
   */
  id: string
  buyer: Buyer
  sku: Sku
  rate: number
  content: string
  pictures: string[]
  video?: string
  createdAt: number
  followUp?: { content: string; createdAt: number; pictures: string[]; video?: string }
  reply?: string
  likes: number
}

/** Takes the texts of a list in turn, so that neighbouring reviews differ. */
const textInTurn = (texts: string[], product: Product, index: number) => texts[(product.id + index) % texts.length]

/**
 * Keeps the generated reviews by product id, so that their dates, which count back from the first
 * call, stay fixed. Callers get the stored objects themselves, so changing one changes it for
 * later calls too.
 */
const demoReviewsByProduct = new Map<number, Review[]>()

function makeDemoReview(product: Product, index: number, isBad: boolean): Review {
  const id = `${product.id}-${index}`
  const { skus, pictures } = product
  const addition = textInTurn(additions, product, index)
  // Alternates between texts for the theme and general ones. `generalPraise` needs at least as
  // many texts as the theme's list, or gaps appear.
  const praise = praiseByTheme[themeOf(product)].flatMap((text, place) => [text, generalPraise[place]])
  const buyer = demoBuyerFor(id)
  // Each index adds 0.8 days and chance at most 0.7, so reviews get older with the index: the
  // first is 0.2 to 0.9 days old, the second 1 to 1.7.
  const createdAt = now() - Math.round((0.2 + index * 0.8 + seededRandom('written', id) * 0.7) * day)
  // Gives one to three pictures, leaving out the product's first, or none if the chance fails.
  const somePicturesWithChance = (chance: number, key: string) =>
    seededRandom(key, id) < chance ? pictures.slice(1, 2 + seededInteger(0, 2, key, id, 'many')) : []
  // Bad reviews get 2 or 3 stars and always an apology, good ones 4 or 5, in line with the limit
  // in `reviewCountAndGoodRateOf`. A follow-up is dated five days after the review, so only
  // reviews older than six days get one; otherwise it could lie in the future.
  return {
    id,
    buyer: { ...buyer, name: maskName(buyer.name) },
    sku: seededPick(skus, 'reviewed-sku', id),
    rate: isBad ? seededInteger(2, 3, 'rate', id) : seededRandom('rate', id) < 0.85 ? 5 : 4,
    content: isBad
      ? textInTurn(grumbles, product, index)
      : textInTurn(praise, product, index) + (addition && `。${addition}`),
    pictures: somePicturesWithChance(0.35, 'shown'),
    createdAt,
    followUp:
      seededRandom('follow-up', id) < 0.15 && createdAt < now() - 6 * day
        ? {
            content: seededPick(followUps, id),
            createdAt: createdAt + 5 * day,
            pictures: somePicturesWithChance(0.3, 'shown-later'),
          }
        : undefined,
    reply: isBad
      ? seededPick(apologies, 'apology', id)
      : seededRandom('reply', id) < 0.2
        ? seededPick(thanks, 'thanks', id)
        : undefined,
    likes: seededInteger(0, 40, 'review-likes', id),
  }
}

/** Returns the product's demo reviews, which are generated on the first call. */
function demoReviewsOf(product: Product): Review[] {
  const { id, commentNum, goodRate } = product
  if (!demoReviewsByProduct.has(id)) {
    const bad = Math.round((commentNum * (100 - goodRate)) / 100)
    // Spreads the bad reviews evenly and hits their number exactly. With 10 reviews and a rate of
    // 80, `bad` is 2, and the quotient reaches a new whole number at indexes 4 and 9. Without
    // reviews it's never called, so nothing is divided by zero.
    const isBadReviewAt = (index: number) =>
      Math.floor(((index + 1) * bad) / commentNum) > Math.floor((index * bad) / commentNum)
    demoReviewsByProduct.set(
      id,
      Array.from({ length: commentNum }, (_, index) => makeDemoReview(product, index, isBadReviewAt(index))),
    )
  }
  return demoReviewsByProduct.get(id)!
}

/**
 * Keeps only the first video, since a review has room for one.
 */
const picturesAndVideoOf = (media: ReviewMedium[]) => ({
  pictures: media.filter(({ type }) => type !== 'video').map(({ url }) => url),
  video: media.find(({ type }) => type === 'video')?.url,
})

/**
 * Converts a member's review to the form in which the member `readerId` sees it: others don't see the name of an
 * anonymous author, nor an unchecked follow-up.
 */
function toVisibleReview(review: OrderReview, product: Product, readerId?: number): Review {
  const { id, memberId, skuId, rate, content, media, isNamed, createdAt, followUp, reply } = review
  const { nickname = '匿名用户', headPicUrl = '' } = memberById(memberId) ?? {}
  return {
    id: String(id),
    buyer: isNamed ? { name: nickname, picture: headPicUrl } : { name: maskName(nickname), picture: '' },
    sku: product.skus.find((sku) => sku.id === skuId) ?? product.skus[0],
    rate,
    content,
    ...picturesAndVideoOf(media),
    createdAt,
    followUp:
      followUp && (!followUp.isHeld || readerId === memberId)
        ? { ...followUp, ...picturesAndVideoOf(followUp.media) }
        : undefined,
    reply,
    likes: 0,
  }
}

const publishedMemberReviewsOf = ({ id }: Product) =>
  orderReviews.filter(({ productId, isHeld }) => productId === id && !isHeld)

/** Returns all published reviews of a product, newest first. */
export function reviewsOf(product: Product): Review[] {
  // Passes no reader, so unchecked follow-ups are missing from the list even for their author.
  const memberReviews = publishedMemberReviewsOf(product).map((review) => toVisibleReview(review, product))
  return [...memberReviews, ...demoReviewsOf(product)].toSorted((a, b) => b.createdAt - a.createdAt)
}

/** Returns the review with this id. While the staff has yet to check a review, only its author gets it. */
export function findVisibleReview(id: string, readerId?: number): Review | undefined {
  const written = orderReviews.find((review) => String(review.id) === id)
  if (!written) return findDemoReview(id)
  const isReadable = !written.isHeld || written.memberId === readerId
  return isReadable ? toVisibleReview(written, productAndSkuById(written.productId)!.product, readerId) : undefined
}
/**
 * Generates the product's reviews if needed, so an id can be found before the list was ever
 * requested.
 */
function findDemoReview(id: string) {
  const { product } = productAndSkuById(id.split('-')[0]) ?? {}
  return product && demoReviewsOf(product).find((review) => review.id === id)
}

/** Returns the number of reviews and the percentage of good ones, with more than 3 stars. */
export function reviewCountAndGoodRateOf(product: Product) {
  const { commentNum, goodRate } = product
  const memberReviews = publishedMemberReviewsOf(product)
  if (!memberReviews.length) return { commentNum, goodRate }
  // Turns the percentage back into a number before adding. With 50 reviews at 96 %, 48 are good;
  // new ones with 5 and 3 stars make 49 of 52, so 94 %.
  const good = Math.round((commentNum * goodRate) / 100) + memberReviews.filter(({ rate }) => rate > 3).length
  const count = commentNum + memberReviews.length
  return { commentNum: count, goodRate: Math.round((100 * good) / count) }
}

export const reviewLikes = table<{ reviewId: string; memberId: number }>('review-likes', () => [])
