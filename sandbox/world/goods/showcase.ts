import { HermesType } from '@/api/codes/promotion'
import { isOnAir, liveRooms } from '../community/lives'
import { campaigns } from '../promotion/campaigns'
import { groupons } from '../promotion/groupons'
import { promotionOf, seckills, type Promotion } from '../promotion/promotions'
import { goodsNamed, isOrdinary, products, type Product } from './goods'
import { pointsPriceOf } from './points'

const of = (name: string) => goodsNamed(name).id
const first = (test: (product: Product) => unknown) =>
  products.find((product) => isOrdinary(product) && test(product))!.id
const inCampaign = (type: number) => campaigns.find((campaign) => campaign.type === type)!.productId
const inPromotion = (type: number, next?: Promotion) =>
  first((product) => promotionOf(product)?.type === type && !next?.productIds.includes(product.id))

/**
 * Ids of example products, one for each kind of goods. The home page and the page "花样购物", to which it links, show many
 * of them.
 */
export const showcase = {
  plain: of('长条紫茄子'),
  oneOption: of('徐闻凤梨'),
  twoOptions: of('直筒牛仔裤'),
  /** T-shirt of which some combinations don't exist and others are sold out. */
  threeOptions: of('印花纯棉T恤'),
  skus500: of('定制手机壳'),
  dish: of('招牌咖喱鸡饭'),
  dishWithOptions: of('鲜煮拿铁'),
  fixedSet: of('下午茶分享套装'),
  chosenSet: of('自选零食大礼包'),
  service: of('头皮舒缓护理'),
  forPoints: first((product) => pointsPriceOf(product)?.amount === 0),
  forPointsAndCash: first((product) => pointsPriceOf(product)?.amount),
  /** Chocolate of which each member can buy two for points. */
  forFewPoints: of('72%黑巧克力'),
  deposit: of('阳澄湖大闸蟹'),
  /** Pre-sale whose deposit is refunded if the shopper cancels. */
  safeDeposit: of('65英寸4K电视'),
  paidInAdvance: of('流心奶黄月饼'),
  /** Phone whose promotion starts the day after tomorrow. */
  announced: of('青春版5G手机'),
  soldOut: of('手工鱼灯'),
  /** Cake that is sold neither in 徐汇区 (310104) nor in 西湖区 (330106). */
  notEverywhere: of('鲜奶草莓蛋糕'),
  offSale: of('2025年台历'),
  film: of('全自动露营帐篷'),
  /** Sofa that is made to order and ready within a week. */
  madeToOrder: of('云朵布艺沙发'),
  /** Alarm clock with a discount on the first two pieces. Further pieces cost more. */
  cheaperByTwo: of('静音闹钟'),
  oneForEach: of('软式排球'),
  /** Perfume with a gift that is drawn at random. */
  withSurprise: of('樱花淡香水'),
  /**
   * Pan with two fixed combos and one whose parts the shopper picks. For a combo with a part that is sold out in
   * Shanghai, see `film`.
   */
  combos: of('麦饭石不粘平底锅'),
  reviews12: of('招牌咖喱鸡饭'),
  reviews0: of('桌面水培绿萝'),

  // Promotions change during the day, so these examples are looked up at each call.
  groupBuying: () => inPromotion(HermesType.groupBuy),
  discount: () => inPromotion(HermesType.discount),
  /**
   * Product of the running flash sale that isn't part of the next one, so that its price changes when the flash sale
   * ends.
   */
  seckill: () => inPromotion(HermesType.seckill, seckills()[1]),
  bargain: () => inCampaign(HermesType.bargain),
  trial: () => inCampaign(HermesType.trial),
  /**
   * Product that neighbours buy together and pick up at a station. Its page has to be opened with the id of the
   * neighbours' purchase.
   */
  neighbourhood: () => groupons[0].productIds[0],
  live: () => (liveRooms.find(isOnAir) ?? liveRooms[0]).productIds[0],
}
