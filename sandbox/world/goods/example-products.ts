import { HermesType } from '@/api/codes/promotion'
import { isOnAir, liveRooms } from '../community/lives'
import { campaigns } from '../promotion/campaigns'
import { groupons } from '../promotion/groupons'
import { promotionOf, currentAndNextSeckills, type Promotion } from '../promotion/promotions'
import { productByName, isOrdinaryProduct, products, type Product } from './goods'
import { pointsPriceOf } from './points-mall'

const productIdByName = (name: string) => productByName(name).id
const findProductId = (test: (product: Product) => unknown) =>
  products.find((product) => isOrdinaryProduct(product) && test(product))!.id
const productIdInCampaignOfType = (type: number) => campaigns.find((campaign) => campaign.type === type)!.productId
const productIdInPromotionOfType = (type: number, nextPromotion?: Promotion) =>
  findProductId((product) => promotionOf(product)?.type === type && !nextPromotion?.productIds.includes(product.id))

/**
 * Ids of example products, one for each kind of goods. The home page and the page "花样购物", to which it links, show many
 * of them.
 */
export const exampleProductIds = {
  plain: productIdByName('长条紫茄子'),
  oneOption: productIdByName('徐闻凤梨'),
  twoOptions: productIdByName('直筒牛仔裤'),
  /** T-shirt with three options. Some of their combinations don't exist, others are sold out. */
  threeOptions: productIdByName('印花纯棉T恤'),
  skus500: productIdByName('定制手机壳'),
  dish: productIdByName('招牌咖喱鸡饭'),
  dishWithOptions: productIdByName('鲜煮拿铁'),
  fixedSet: productIdByName('下午茶分享套装'),
  chosenSet: productIdByName('自选零食大礼包'),
  service: productIdByName('头皮舒缓护理'),
  forPoints: findProductId((product) => pointsPriceOf(product)?.amount === 0),
  forPointsAndCash: findProductId((product) => pointsPriceOf(product)?.amount),
  /** Chocolate of which each member can buy two for points. */
  limitedForPoints: productIdByName('72%黑巧克力'),
  deposit: productIdByName('阳澄湖大闸蟹'),
  /** Pre-sale whose deposit is refunded if the shopper cancels. */
  refundableDeposit: productIdByName('65英寸4K电视'),
  paidInAdvance: productIdByName('流心奶黄月饼'),
  /** Phone whose promotion starts the day after tomorrow. */
  announced: productIdByName('青春版5G手机'),
  soldOut: productIdByName('手工鱼灯'),
  /** Cake that is sold neither in 徐汇区 (310104) nor in 西湖区 (330106). */
  notSoldEverywhere: productIdByName('鲜奶草莓蛋糕'),
  offSale: productIdByName('2025年台历'),
  film: productIdByName('全自动露营帐篷'),
  /** Sofa that is made to order and ready within a week. */
  madeToOrder: productIdByName('云朵布艺沙发'),
  /** Alarm clock with a discount on the first two pieces. Further pieces cost more. */
  firstTwoDiscounted: productIdByName('静音闹钟'),
  onePerMember: productIdByName('软式排球'),
  /** Perfume with a gift that is drawn at random. */
  withSurprise: productIdByName('樱花淡香水'),
  /**
   * Pan that is also sold together with other goods: in two fixed combos, and in one whose parts the shopper picks. For
   * a combo with a part that is sold out in Shanghai, see `film`.
   */
  combos: productIdByName('麦饭石不粘平底锅'),
  reviews12: productIdByName('招牌咖喱鸡饭'),
  reviews0: productIdByName('桌面水培绿萝'),

  // Promotions change during the day, so these examples are looked up at each call.
  groupBuying: () => productIdInPromotionOfType(HermesType.groupBuy),
  discount: () => productIdInPromotionOfType(HermesType.discount),
  /**
   * Product of the running flash sale that isn't part of the next one, so that its price changes when the flash sale
   * ends.
   */
  seckill: () => productIdInPromotionOfType(HermesType.seckill, currentAndNextSeckills()[1]),
  bargain: () => productIdInCampaignOfType(HermesType.bargain),
  trial: () => productIdInCampaignOfType(HermesType.trial),
  /** Product of a neighbours' purchase. Its page has to be opened with the purchase's id. */
  neighbourhood: () => groupons[0].productIds[0],
  live: () => (liveRooms.find(isOnAir) ?? liveRooms[0]).productIds[0],
}
