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

/** One example of each kind of goods, by its id. The page "花样购物", which the home page leads to, shows them. */
export const showcase = {
  plain: of('长条紫茄子'),
  oneOption: of('徐闻凤梨'),
  twoOptions: of('直筒牛仔裤'),
  /** With gaps, and with SKUs that are sold out. */
  threeOptions: of('印花纯棉T恤'),
  skus500: of('定制手机壳'),
  dish: of('招牌咖喱鸡饭'),
  dishWithOptions: of('鲜煮拿铁'),
  fixedSet: of('下午茶分享套装'),
  chosenSet: of('自选零食大礼包'),
  service: of('头皮舒缓护理'),
  forPoints: first((product) => pointsPriceOf(product)?.amount === 0),
  forPointsAndCash: first((product) => pointsPriceOf(product)?.amount),
  /** Two for each member. */
  forFewPoints: of('72%黑巧克力'),
  deposit: of('阳澄湖大闸蟹'),
  /** Who changes their mind gets it back. */
  safeDeposit: of('65英寸4K电视'),
  paidInAdvance: of('流心奶黄月饼'),
  /** Its promotion starts the day after tomorrow. */
  announced: of('青春版5G手机'),
  soldOut: of('手工鱼灯'),
  /** Neither in 徐汇区 (310104) nor in 西湖区 (330106). */
  notEverywhere: of('鲜奶草莓蛋糕'),
  offSale: of('2025年台历'),
  film: of('全自动露营帐篷'),
  /** Leaves after a week. */
  madeToOrder: of('云朵布艺沙发'),
  /** The third piece and all others cost more. */
  cheaperByTwo: of('静音闹钟'),
  oneForEach: of('软式排球'),
  /** With a gift that luck chooses. */
  withSurprise: of('樱花淡香水'),
  /** Two fixed ones, and one whose parts are picked. That of `film` has a part that is sold out in Shanghai. */
  combos: of('麦饭石不粘平底锅'),
  reviews12: of('招牌咖喱鸡饭'),
  reviews0: of('桌面水培绿萝'),

  // These change with the time of day.
  groupBuying: () => inPromotion(HermesType.groupBuy),
  discount: () => inPromotion(HermesType.discount),
  /** Over at the end of its hours: the next seckill has other goods. */
  seckill: () => inPromotion(HermesType.seckill, seckills()[1]),
  bargain: () => inCampaign(HermesType.bargain),
  trial: () => inCampaign(HermesType.trial),
  /** Opened with the activity's id; picked up at a station. */
  neighbourhood: () => groupons[0].productIds[0],
  live: () => (liveRooms.find(isOnAir) ?? liveRooms[0]).productIds[0],
}
