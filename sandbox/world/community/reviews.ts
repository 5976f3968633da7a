import { day, now } from '../tools/clock'
import type { ReviewMedium } from '@/api/comment'
import { productAndSkuById, type Product, type Sku } from '../goods/goods'
import type { Tone } from '../../pictures/picture-urls'
import { seededRandom, seededInteger, seededPick } from '../tools/seeded-random'
import { table } from '../tools/table'
import { memberById } from '../member/members'
import { orderReviews, type OrderReview } from '../order/order-reviews'
import { demoBuyerFor, maskName, type Buyer } from './buyers'

export interface Review {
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

const praise: Partial<Record<Tone, string[]>> = {
  fruit: [
    '个头均匀，打开箱子就闻到香味，家里老人孩子都爱吃',
    '冰袋还没化就到了，一个坏的都没有',
    '比楼下水果店新鲜，甜度刚好，已经是第三次买了',
    '包装很用心，每个都有网套，送人也拿得出手',
  ],
  fresh: [
    '早上下单第二天就到，菜叶子还带着水珠',
    '肉质紧实没有腥味，炖汤特别香',
    '分量足，处理得很干净，下班回家直接下锅',
    '冷链包装到位，拿到手还是冻着的',
  ],
  snack: [
    '追剧搭子！一袋不够吃，孩子抢着要',
    '甜度控制得好，不腻，配茶正合适',
    '日期很新鲜，独立小包装带去办公室方便',
    '味道和小时候吃的一样，配料表也干净',
  ],
  drink: ['香气很足，泡第三遍还有味道', '冰镇之后更好喝，周末聚会一箱就没了', '口感顺，不酸不涩，早上来一杯刚刚好'],
  clothes: [
    '面料比想象中厚实，洗了两次没有变形',
    '身高165穿M刚好，显瘦，同事都问链接',
    '颜色和图片一样，没有线头，做工细',
    '版型好，不用熨就很挺',
  ],
  bags: ['走了一天不磨脚，鞋底软硬刚好', '能装下电脑和水杯，背着不累', '皮质软，没有异味，走线整齐'],
  digital: [
    '到手就能用，连接很快，用了一周没掉过线',
    '续航比宣传的还久，做工扎实',
    '给爸妈买的，字大操作简单，他们很喜欢',
    '对比了好几款，这个价位没有对手',
  ],
  home: ['质感很好，放在家里一下子温馨了', '安装十分钟搞定，说明书写得清楚', '结实耐用，没有味道，细节处理得不错'],
  beauty: ['敏感肌用了没有泛红，味道淡淡的很舒服', '包装精致，送闺蜜她特别喜欢', '用了两周，皮肤明显不那么干了'],
  baby: ['宝宝很喜欢，睡觉都要抱着', '边角打磨得光滑，没有味道，放心给孩子玩', '陪玩了一下午，终于能喝口热茶'],
  sport: ['新手也能很快上手，质量对得起价格', '周末带出去用了一次，朋友都来问', '手感好，用料足，练了一个月没有磨损'],
  books: ['纸张厚，印刷清楚，没有异味', '孩子自己翻着看，停不下来', '写起来很顺滑，同事一人要了一支'],
}
const grumbles = ['东西还可以，就是快递慢了两天', '和期待有一点差距，客服态度倒是不错', '包装压坏了一角，好在里面没事']
const followUps = [
  '用了一段时间再来说说：依旧满意，已经回购',
  '追评：家人说好，又下了一单',
  '半个月了，没有任何问题，放心买',
]

const demoReviewsByProduct = new Map<number, Review[]>()

function makeDemoReview(product: Product, index: number, isBad: boolean): Review {
  const id = `${product.id}-${index}`
  const { tone, skus, pictures } = product
  const buyer = demoBuyerFor(id)
  const createdAt = now() - Math.round((0.2 + index * 0.8 + seededRandom('written', id) * 0.7) * day)
  const somePicturesWithChance = (chance: number, key: string) =>
    seededRandom(key, id) < chance ? pictures.slice(1, 2 + seededInteger(0, 2, key, id, 'many')) : []
  return {
    id,
    buyer: { ...buyer, name: maskName(buyer.name) },
    sku: seededPick(skus, 'reviewed-sku', id),
    rate: isBad ? seededInteger(2, 3, 'rate', id) : seededRandom('rate', id) < 0.85 ? 5 : 4,
    content: isBad ? seededPick(grumbles, id) : seededPick(praise[tone] ?? praise.home!, 'praise', id),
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
      ? '给您添麻烦了，我们已经联系仓库改进，欢迎随时找客服处理。'
      : seededRandom('reply', id) < 0.2
        ? '谢谢您的喜欢，期待再次光临~'
        : undefined,
    likes: seededInteger(0, 40, 'review-likes', id),
  }
}

/** Returns the product's demo reviews, which are generated on the first call. */
function demoReviewsOf(product: Product): Review[] {
  const { id, commentNum, goodRate } = product
  if (!demoReviewsByProduct.has(id)) {
    const bad = Math.round((commentNum * (100 - goodRate)) / 100)
    const isBadReviewAt = (index: number) =>
      Math.floor(((index + 1) * bad) / commentNum) > Math.floor((index * bad) / commentNum)
    demoReviewsByProduct.set(
      id,
      Array.from({ length: commentNum }, (_, index) => makeDemoReview(product, index, isBadReviewAt(index))),
    )
  }
  return demoReviewsByProduct.get(id)!
}

const picturesAndVideoOf = (media: ReviewMedium[]) => ({
  pictures: media.filter(({ type }) => type !== 'video').map(({ url }) => url),
  video: media.find(({ type }) => type === 'video')?.url,
})

/**
 * Converts a member's review to the form in which the member `readerId` sees it. An anonymous author's name is masked.
 * A follow-up that the staff has yet to check is shown to its author only.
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
function findDemoReview(id: string) {
  const { product } = productAndSkuById(id.split('-')[0]) ?? {}
  return product && demoReviewsOf(product).find((review) => review.id === id)
}

/** Returns the number of reviews and the percentage of good ones, with more than 3 stars. */
export function reviewCountAndGoodRateOf(product: Product) {
  const { commentNum, goodRate } = product
  const memberReviews = publishedMemberReviewsOf(product)
  if (!memberReviews.length) return { commentNum, goodRate }
  const good = Math.round((commentNum * goodRate) / 100) + memberReviews.filter(({ rate }) => rate > 3).length
  const count = commentNum + memberReviews.length
  return { commentNum: count, goodRate: Math.round((100 * good) / count) }
}

export const reviewLikes = table<{ reviewId: string; memberId: number }>('review-likes', () => [])
