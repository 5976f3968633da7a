import { HermesType } from '@/api/codes/promotion'
import { isOnAir, liveRooms } from '../community/lives'
import { campaigns } from '../promotion/campaigns'
import { groupons } from '../promotion/groupons'
import { promotionOf, currentAndNextSeckills, type Promotion } from '../promotion/promotions'
import { productByName, isOrdinaryProduct, products, type Product } from './goods'
import { pointsPriceOf } from './points-mall'

const productIdNamed = (name: string) => productByName(name).id
const findProductId = (test: (product: Product) => unknown) =>
  products.find((product) => isOrdinaryProduct(product) && test(product))!.id
const productIdInCampaign = (type: number) => campaigns.find((campaign) => campaign.type === type)!.productId
const productIdInPromotion = (type: number, next?: Promotion) =>
  findProductId((product) => promotionOf(product)?.type === type && !next?.productIds.includes(product.id))

/**
 * Ids of example products, one for each kind of goods. The home page and the page "花样购物", to which it links, show many
 * of them.
 */
export const exampleProductIds = {
  plain: productIdNamed('长条紫茄子'),
  oneOption: productIdNamed('徐闻凤梨'),
  twoOptions: productIdNamed('直筒牛仔裤'),
  /** T-shirt of which some combinations don't exist and others are sold out. */
  threeOptions: productIdNamed('印花纯棉T恤'),
  skus500: productIdNamed('定制手机壳'),
  dish: productIdNamed('招牌咖喱鸡饭'),
  dishWithOptions: productIdNamed('鲜煮拿铁'),
  fixedSet: productIdNamed('下午茶分享套装'),
  chosenSet: productIdNamed('自选零食大礼包'),
  service: productIdNamed('头皮舒缓护理'),
  forPoints: findProductId((product) => pointsPriceOf(product)?.amount === 0),
  forPointsAndCash: findProductId((product) => pointsPriceOf(product)?.amount),
  /** Chocolate of which each member can buy two for points. */
  forFewPoints: productIdNamed('72%黑巧克力'),
  deposit: productIdNamed('阳澄湖大闸蟹'),
  /** Pre-sale whose deposit is refunded if the shopper cancels. */
  safeDeposit: productIdNamed('65英寸4K电视'),
  paidInAdvance: productIdNamed('流心奶黄月饼'),
  /** Phone whose promotion starts the day after tomorrow. */
  announced: productIdNamed('青春版5G手机'),
  soldOut: productIdNamed('手工鱼灯'),
  /** Cake that is sold neither in 徐汇区 (310104) nor in 西湖区 (330106). */
  notEverywhere: productIdNamed('鲜奶草莓蛋糕'),
  offSale: productIdNamed('2025年台历'),
  film: productIdNamed('全自动露营帐篷'),
  /** Sofa that is made to order and ready within a week. */
  madeToOrder: productIdNamed('云朵布艺沙发'),
  /** Alarm clock with a discount on the first two pieces. Further pieces cost more. */
  cheaperByTwo: productIdNamed('静音闹钟'),
  oneForEach: productIdNamed('软式排球'),
  /** Perfume with a gift that is drawn at random. */
  withSurprise: productIdNamed('樱花淡香水'),
  /**
   * Pan with two fixed combos and one whose parts the shopper picks. For a combo with a part that is sold out in
   * Shanghai, see `film`.
   */
  combos: productIdNamed('麦饭石不粘平底锅'),
  reviews12: productIdNamed('招牌咖喱鸡饭'),
  reviews0: productIdNamed('桌面水培绿萝'),

  // Promotions change during the day, so these examples are looked up at each call.
  groupBuying: () => productIdInPromotion(HermesType.groupBuy),
  discount: () => productIdInPromotion(HermesType.discount),
  /**
   * Product of the running flash sale that isn't part of the next one, so that its price changes when the flash sale
   * ends.
   */
  seckill: () => productIdInPromotion(HermesType.seckill, currentAndNextSeckills()[1]),
  bargain: () => productIdInCampaign(HermesType.bargain),
  trial: () => productIdInCampaign(HermesType.trial),
  /**
   * Product that neighbours buy together and pick up at a station. Its page has to be opened with the id of the
   * neighbours' purchase.
   */
  neighbourhood: () => groupons[0].productIds[0],
  live: () => (liveRooms.find(isOnAir) ?? liveRooms[0]).productIds[0],
}
