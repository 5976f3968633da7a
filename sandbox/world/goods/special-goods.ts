import { goodsKinds } from '@/api/codes/product'
import { filmUrl } from '../../pictures/picture-urls'
import type { Product } from './goods'

/** Group of ingredients for a dish. The shopper can add up to `most` of them. */
export interface IngredientGroup {
  name: string
  most: number
  items: { name: string; price: number; isSoldOut?: boolean }[]
}

/**
 * Group of products in a set. `goods` are their names, `pick` is the number of products from this group that the set
 * contains.
 */
export interface SetGroup {
  name: string
  pick: number
  items: { goods: string; num?: number; extra?: number }[]
}

/** Product that needs more than a line in `goods.txt`, such as a dish with extras or a set. */
export interface SpecialGoods extends Partial<Omit<Product, 'id' | 'skus'>> {
  /** Name of a category on the lowest level. The product is added at its end. */
  category: string
  /** Line in the format of `goods.txt`. */
  line: string
  /** Whether the product doesn't exist with this combination of values, such as a colour and a size. */
  lacks?: (values: string[]) => boolean
  /** Whether this combination of values is sold out. */
  isSoldOut?: (values: string[]) => boolean
}

const dishStoreId = 2001

const rice: IngredientGroup[] = [
  {
    name: '加份菜',
    most: 2,
    items: [
      { name: '溏心蛋', price: 3 },
      { name: '卤鸡腿', price: 9 },
      { name: '烫青菜', price: 4 },
      { name: '脆皮豆腐', price: 5, isSoldOut: true },
    ],
  },
  {
    name: '加点汤水',
    most: 1,
    items: [
      { name: '紫菜蛋花汤', price: 4 },
      { name: '冬瓜排骨汤', price: 12 },
    ],
  },
]
const coffee: IngredientGroup[] = [
  {
    name: '加料',
    most: 3,
    items: [
      { name: '浓缩一份', price: 4 },
      { name: '燕麦奶', price: 5 },
      { name: '香草糖浆', price: 3 },
      { name: '奶油顶', price: 4 },
    ],
  },
]
const dish = { kind: goodsKinds.dish, storeId: dishStoreId, packagePrice: 1 }

const phones =
  'X20,X20Pro,X20Ultra,X10,X10Pro,X10Ultra,青春版5G,青春版4G,Note9,Note9Pro,Note8,Note8Pro,Fold3,Fold2,Flip3,Flip2,S9,S9Max,S8,S8Max'

export const specialGoods: SpecialGoods[] = [
  {
    category: '热饭热菜',
    line: '🍛 巷口小厨 招牌咖喱鸡饭 26.8 - 现点现做,浓汤慢炖',
    ...dish,
    extras: rice,
    commentNum: 12,
  },
  { category: '热饭热菜', line: '🍱 巷口小厨 照烧鸡腿便当 29.8 - 鸡腿现煎,四样时蔬', ...dish, extras: rice },
  {
    category: '热饭热菜',
    line: '🍔 巷口小厨 黄油牛肉堡 32.8 份量:单层,双层+12 牛肉现煎,面包当天烤',
    ...dish,
    extras: rice.slice(0, 1),
  },
  { category: '热饭热菜', line: '🥗 巷口小厨 牛油果鸡胸沙拉 33.8 - 低卡饱腹,酱汁另放', ...dish },
  {
    category: '鲜煮饮品',
    line: '☕ 巷口小厨 鲜煮拿铁 19.8 温度:热,冰|杯型:中杯,大杯+4 当天烘焙,牛奶现打',
    ...dish,
    extras: coffee,
  },
  {
    category: '饼干糕点',
    line: '🎂 知味堂 鲜奶草莓蛋糕 128 尺寸:6寸,8寸+60,10寸+130 动物奶油,当天现做',
    notSoldIn: [310104, 330106],
  },
  {
    category: '坚果炒货',
    line: '🎁 知味堂 下午茶分享套装 79 - 四样点心一次配齐,比单买省三成',
    set: {
      isChosen: false,
      groups: [
        {
          name: '套装清单',
          pick: 4,
          items: [
            { goods: '黄油曲奇礼盒' },
            { goods: '焦糖碱水结' },
            { goods: '海苔仙贝', num: 2 },
            { goods: '缤纷棒棒糖' },
          ],
        },
      ],
    },
  },
  {
    category: '坚果炒货',
    line: '🧺 知味堂 自选零食大礼包 69.9 - 三样零食自己挑,整箱更划算',
    set: {
      isChosen: true,
      groups: [
        {
          name: '咸口',
          pick: 2,
          items: [
            { goods: '蒜香花生米' },
            { goods: '海苔仙贝' },
            { goods: '焦糖碱水结' },
            { goods: '迁西甘栗仁', extra: 5 },
          ],
        },
        {
          name: '甜口',
          pick: 1,
          items: [{ goods: '缤纷棒棒糖' }, { goods: '手工牛轧糖', extra: 6 }, { goods: '72%黑巧克力', extra: 8 }],
        },
      ],
    },
  },
  {
    category: '女式上装',
    line: '👕 云织 印花纯棉T恤 89 颜色:绿色,白色,黑色,红色|版型:常规,宽松+10,短款|尺码:S,M,L,XL,2XL 水洗不掉色,领口不变形',
    lacks: ([colour, cut, size]) =>
      (cut === '短款' && ['XL', '2XL'].includes(size)) || (colour === '红色' && cut === '宽松'),
    isSoldOut: ([colour, cut, size]) => (colour === '黑色' && size === 'M') || (colour === '白色' && cut === '宽松'),
  },
  {
    category: '手表·充电',
    line: `📱 星野 定制手机壳 39 机型:${phones}|颜色:黑色,米白,雾蓝,粉色,墨绿|材质:硅胶,磨砂,皮纹+20,磁吸+15,防摔+10 二十种机型,镜头全包`,
  },
  {
    category: '美发·美体',
    line: '🪷 花间集 头皮舒缓护理 168 时长:45分钟,75分钟+90 到店使用,提前一天预约',
    kind: goodsKinds.service,
  },
  { category: '灯具', line: '🎏 小满家 手工鱼灯 239 - 非遗竹扎,宣纸手绘', isSoldOut: () => true },
  { category: '本册收纳', line: '📅 半日闲 2025年台历 29.9 - 一周一页,留白够写', isOffSale: true },
  { category: '绿植盆栽', line: '🌱 半亩花田 桌面水培绿萝 25.9 - 刚刚上架,换水就能活', commentNum: 0, goodRate: 100 },
  {
    category: '口腔·剃须',
    line: '🧬 花间集 口腔菌群检测套装 199 规格:1人份,2人份+150 在家采样,寄回后五天出报告',
    kind: goodsKinds.testKit,
  },
  {
    category: '礼物',
    line: '💳 Lumeno 电子礼品卡 100 面值:100元,200元+100,500元+400 付款即得卡密,全场通用',
    kind: goodsKinds.giftCard,
    commentNum: 36,
    goodRate: 100,
  },
  {
    category: '礼物',
    line: '🎫 知味堂 黄油曲奇提货卡 49 - 付款即得卡密,收礼的人自己选时间提货',
    kind: goodsKinds.pickingCard,
    cardFor: '黄油曲奇礼盒',
    commentNum: 18,
    goodRate: 100,
  },
]

/** Products that are made to order, with the number of days until they are ready. */
export const daysToMakeByName: Record<string, number> = { 云朵布艺沙发: 7 }

/** URLs of product films, which are shown before the pictures. */
export const productFilms: Record<string, string> = { 全自动露营帐篷: filmUrl('outdoors') }
