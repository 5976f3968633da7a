/*
 * Assembles a campaign page as a flat list of blocks: a bar and a poster, then one titled row per
 * way of buying, and a closing list. The helpers at the top choose the goods by id, by promotion
 * type, by running campaign or by live room. Rows receive these choices as functions rather than
 * as finished arrays.
 */
import { CmsPageType } from '@/api/codes/page'
import { goodsKinds } from '@/api/codes/product'
import { HermesType, type HermesTypeOf } from '@/api/codes/promotion'
import {
  isOnAir,
  goodsOf,
  liveRooms,
  products,
  promotionOf,
  runningCampaigns,
  showcase,
  type Product,
} from '../../world'
import { goodsRows, goodsSideways, navBar, pictures, title, toPage } from '../blocks'
import type { Page } from '../page'

/**
 * Keeps the order of the ids and any duplicates. An id that `goodsOf` doesn't find throws a
 * TypeError here.
 */
const these = (...ids: number[]) => ids.map((id) => goodsOf(id)!.product)
/**
 * Goods without a promotion give `undefined` as their type and drop out.
 */
const inPromotion = (type: number) => products.filter((product) => promotionOf(product)?.type === type)

/**
 * Takes at most five campaigns per type, so the row that joins bargains and trials has up to ten
 * goods.
 */
const inCampaign = (type: HermesTypeOf<'bargain' | 'trial'>) =>
  runningCampaigns(type)
    .slice(0, 5)
    .map(({ productId }) => productId)
/**
 * Takes the first five goods of each room on air: rooms with 8 and 3 goods give 5 + 3 = 8 ids.
 * Goods sold in two such rooms appear twice.
 */
const liveNow = () => liveRooms.filter(isOnAir).flatMap(({ productIds }) => productIds.slice(0, 5))

/**
 * Returns two blocks, so callers must spread the result into the page's list. Without `more`, the
 * title gets no link.
 */
const row = (name: string, goods: () => Product[], more?: string) => [
  title(name, more ? toPage(more) : undefined),
  goodsSideways(goods),
]

/** Campaign page that shows many kinds of purchases, such as pre-sales and group buying, with some goods for each. */
const page: Page = {
  id: 204,
  type: CmsPageType.campaign,
  bgColor: '#f5f5f5',
  blocks: () => [
    navBar('花样购物'),
    pictures([
      {
        title: '买法不止一种',
        text: '预售 拼团 自己搭配',
        tag: '花样购物',
        emojis: ['🎁', '🍱', '🦀'],
        look: 'purple',
        scene: 'rays',
      },
    ]),
    ...row('先付定金，锁定低价', () => inPromotion(HermesType.preSale)),
    ...row('自己搭配，一次配齐', () => these(showcase.chosenSet, showcase.fixedSet, showcase.combos, showcase.film)),
    ...row('现点现做，半小时到', () => products.filter(({ kind }) => kind === goodsKinds.dish)),
    ...row('挑到刚好合适', () =>
      these(showcase.threeOptions, showcase.skus500, showcase.twoOptions, showcase.oneOption, showcase.plain),
    ),
    ...row('约上朋友更便宜', () => inPromotion(HermesType.groupBuy), '拼团页'),
    ...row(
      '好友帮砍，免费试用',
      () => these(...inCampaign(HermesType.bargain), ...inCampaign(HermesType.trial)),
      '试用页',
    ),
    ...row('限时特惠', () => [...inPromotion(HermesType.seckill), ...inPromotion(HermesType.discount)], '秒杀页'),
    ...row('直播间里正在卖', () => these(...liveNow()), '直播广场'),
    ...row(
      '积分也能买',
      () => these(showcase.forPoints, showcase.forPointsAndCash, showcase.forFewPoints),
      '积分商城首页',
    ),
    ...row('限量、定制和小惊喜', () =>
      these(showcase.cheaperByTwo, showcase.oneForEach, showcase.withSurprise, showcase.madeToOrder),
    ),
    title('新鲜事'),
    goodsRows(() =>
      these(
        showcase.announced,
        showcase.reviews0,
        showcase.notEverywhere,
        showcase.service,
        showcase.soldOut,
        showcase.offSale,
      ),
    ),
  ],
}
export default page
