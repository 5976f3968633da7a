/*
 * Builds a page of short goods lists, one for each way of buying. The helpers find products by
 * fixed example ids, by promotion, by campaign or by live room, and `goodsBlocksWithTitle` turns
 * each result into a title and a sideways list. Lookups run inside functions passed to the blocks,
 * so promotions and live rooms are judged when the goods are asked for, not at load.
 */
import { CmsPageType } from '@/api/codes/page'
import { goodsKinds } from '@/api/codes/product'
import { HermesType, type HermesTypeOf } from '@/api/codes/promotion'
import {
  isOnAir,
  productAndSkuById,
  liveRooms,
  products,
  promotionOf,
  campaignsOfType,
  exampleProductIds,
  type Product,
} from '../../world'
import { goodsRowsBlock, goodsSidewaysBlock, navBarBlock, picturesBlock, titleBlock, linkToPage } from '../blocks'
import type { CmsPageTemplate } from '../page'

/**
 * Keeps the order of the ids and any duplicates. An unknown id throws, as `.product` is then read
 * from nothing, so the example ids must match existing products.
 */
const productsByIds = (...ids: number[]) => ids.map((id) => productAndSkuById(id)!.product)
/**
 * A product without a promotion gives undefined here, which equals no type, so it is left out.
 */
const productsInPromotion = (type: number) => products.filter((product) => promotionOf(product)?.type === type)

/**
 * Takes the first five campaigns at most, in the order they come. Two campaigns for one product
 * would give its id twice.
 */
const productIdsInCampaign = (type: HermesTypeOf<'bargain' | 'trial'>) =>
  campaignsOfType(type)
    .slice(0, 5)
    .map(({ productId }) => productId)
/**
 * Takes up to five products from each room on air, so three rooms give at most 15 ids. A product
 * sold in two rooms appears twice, and with no room on air the list is empty.
 */
const productIdsSoldLiveNow = () => liveRooms.filter(isOnAir).flatMap(({ productIds }) => productIds.slice(0, 5))

/**
 * Returns two blocks, so callers must spread the result into the page's list. `more` is the name
 * of the page behind the title's link; without it, the title gets no link.
 */
const goodsBlocksWithTitle = (name: string, goods: () => Product[], more?: string) => [
  titleBlock(name, more ? linkToPage(more) : undefined),
  goodsSidewaysBlock(goods),
]

/** Campaign page that shows many kinds of purchases, such as pre-sales and group buying, with some goods for each. */
const page: CmsPageTemplate = {
  id: 204,
  type: CmsPageType.campaign,
  bgColor: '#f5f5f5',
  // Where two sources are joined, their order shows on the page: bargains, up to five, come before
  // trials, and flash sales before discounts. The dishes are chosen by the product's `kind`, not
  // by a promotion.
  blocks: () => [
    navBarBlock('花样购物'),
    picturesBlock([
      {
        title: '买法不止一种',
        text: '预售 拼团 自己搭配',
        tag: '花样购物',
        emojis: ['🎁', '🍱', '🦀'],
        look: 'purple',
        scene: 'rays',
      },
    ]),
    ...goodsBlocksWithTitle('先付定金，锁定低价', () => productsInPromotion(HermesType.preSale)),
    ...goodsBlocksWithTitle('自己搭配，一次配齐', () =>
      productsByIds(
        exampleProductIds.chosenSet,
        exampleProductIds.fixedSet,
        exampleProductIds.combos,
        exampleProductIds.film,
      ),
    ),
    ...goodsBlocksWithTitle('现点现做，半小时到', () => products.filter(({ kind }) => kind === goodsKinds.dish)),
    ...goodsBlocksWithTitle('挑到刚好合适', () =>
      productsByIds(
        exampleProductIds.threeOptions,
        exampleProductIds.skus500,
        exampleProductIds.twoOptions,
        exampleProductIds.oneOption,
        exampleProductIds.plain,
      ),
    ),
    ...goodsBlocksWithTitle('约上朋友更便宜', () => productsInPromotion(HermesType.groupBuy), '拼团页'),
    ...goodsBlocksWithTitle(
      '好友帮砍，免费试用',
      () => productsByIds(...productIdsInCampaign(HermesType.bargain), ...productIdsInCampaign(HermesType.trial)),
      '试用页',
    ),
    ...goodsBlocksWithTitle(
      '限时特惠',
      () => [...productsInPromotion(HermesType.seckill), ...productsInPromotion(HermesType.discount)],
      '秒杀页',
    ),
    ...goodsBlocksWithTitle('直播间里正在卖', () => productsByIds(...productIdsSoldLiveNow()), '直播广场'),
    ...goodsBlocksWithTitle(
      '积分也能买',
      () =>
        productsByIds(
          exampleProductIds.forPoints,
          exampleProductIds.forPointsAndCash,
          exampleProductIds.limitedForPoints,
        ),
      '积分商城首页',
    ),
    ...goodsBlocksWithTitle('限量、定制和小惊喜', () =>
      productsByIds(
        exampleProductIds.firstTwoDiscounted,
        exampleProductIds.onePerMember,
        exampleProductIds.withSurprise,
        exampleProductIds.madeToOrder,
      ),
    ),
    titleBlock('新鲜事'),
    goodsRowsBlock(() =>
      productsByIds(
        exampleProductIds.announced,
        exampleProductIds.reviews0,
        exampleProductIds.notSoldEverywhere,
        exampleProductIds.service,
        exampleProductIds.soldOut,
        exampleProductIds.offSale,
      ),
    ),
  ],
}
export default page
