/*
 * Builds the list of adverts once, when the module loads. Small helpers pair a drawn poster with a
 * link, and the list combines fixed home page adverts, one advert for each top-level category and
 * one for each of five member spaces. The category adverts take their words from a table in this
 * module, but their emojis and colour from the category data.
 */
import { linkTypes } from '@/api/codes/page'
import { adSpaces, adStyles } from '@/api/codes/search'
import type { CodeOf } from '@/api/types'
import { posterPictureUrl, type Poster } from '../../pictures/picture-urls'
import { categories } from '../goods/goods'

/**
 * `data` carries a page name, an address or a keyword, whereas a link to a category leaves it out
 * and puts the category's id into `ref`.
 */
interface AdvertLink {
  type: number
  data?: string
  ref?: { id?: number; type?: number }[]
}

/** Pictures with links that the retailer has put into one of the app's advertising spaces. */
export interface Advert {
  space: CodeOf<typeof adSpaces>
  /** Id by which a carousel on a page that the retailer lays out finds its pictures. */
  id?: number
  /** Id of the category for which the advert is shown. */
  categoryId?: number
  /** Whether only guests see the advert, since members already have what it offers. */
  isForGuests?: boolean
  style?: CodeOf<typeof adStyles>
  pictures: { img: string; link: AdvertLink }[]
}

const makeLinkedPicture = (poster: Poster, link: AdvertLink) => ({ img: posterPictureUrl(poster), link })
const linkToPage = (data: string): AdvertLink => ({ type: linkTypes.namedPage, data })
const linkToPrizeGame = (name: string): AdvertLink => ({ type: linkTypes.address, data: `/pages/activity/${name}` })
const linkToSearch = (data: string): AdvertLink => ({ type: linkTypes.keyword, data })

/**
 * The keys have to equal the names of the level 1 categories. A category without an entry here
 * would make the destructuring in `adverts` throw while the module loads.
 */
const categoryWords: Record<string, [title: string, text: string]> = {
  水果鲜花: ['产地鲜果', '今天采摘 明天到家'],
  肉蛋蔬菜: ['把菜场搬回家', '满79减12 冷链配送'],
  零食粮油: ['追剧零食站', '2件8折 吃货集合'],
  酒水饮料: ['一杯好时光', '茶咖奶酒 满99减15'],
  服饰内衣: ['换季新衣', '新款上架 包邮退换'],
  鞋靴箱包: ['走更远的路', '跑鞋旅行箱 限时特惠'],
  手机数码: ['数码焕新', '以旧换新 至高减400'],
  家居厨具: ['好好住', '家具家纺 送货上门'],
  美妆个护: ['美丽加分', '正品保障 买一赠一'],
  母婴玩具: ['陪他长大', '安心之选 满199减30'],
  运动户外: ['动起来', '露营骑行 装备7折起'],
  图书文具: ['安静读一会儿', '好书三件8折'],
}

const wheel = { title: '积分大转盘', text: '转一转 好礼到手', button: '去抽奖', emojis: ['🎡', '🎁', '✨'] }

export const adverts: Advert[] = [
  {
    space: adSpaces.home,
    isForGuests: true,
    pictures: [
      makeLinkedPicture(
        {
          title: '新人礼包',
          text: '88元券包等你来拿',
          tag: '欢迎来到Lumeno',
          button: '立即领取',
          emojis: ['🎁', '🧧', '🎫', '🎉', '🍓'],
          look: 'red',
          scene: 'rays',
          width: 620,
          height: 720,
        },
        linkToPage('领券中心'),
      ),
    ],
  },
  {
    space: adSpaces.home,
    id: 9001,
    pictures: [
      makeLinkedPicture(
        {
          title: '帐篷三秒开',
          text: '黑胶防晒 2-3人',
          badge: '¥299',
          emojis: ['⛺', '🔦'],
          look: 'green',
          scene: 'hills',
        },
        linkToSearch('帐篷'),
      ),
      makeLinkedPicture(
        {
          title: '骑行去看海',
          text: '折叠车10秒收好',
          badge: '直降100',
          emojis: ['🚲', '🧢'],
          look: 'blue',
          scene: 'sun',
        },
        linkToSearch('自行车'),
      ),
    ],
  },
  ...categories
    .filter(({ level }) => level === 1)
    .map(({ id, name, tone, emoji }): Advert => {
      const [title, text] = categoryWords[name]
      const others = categories.filter(({ parent }) => parent === id).map(({ emoji }) => emoji)
      // The category's own emoji comes first, then those of its direct children. The `Set` drops
      // repeats before the cut, so 🍎 with children 🍎, 🌸, 🍓 and 🥝 gives 🍎, 🌸, 🍓 rather than 🍎
      // twice.
      const emojis = [...new Set([emoji, ...others])].slice(0, 3)
      // The tone `brand` is drawn with the look `red`; other tones are passed on as looks
      // unchanged.
      const look = tone === 'brand' ? 'red' : tone
      const drawn: Poster = { title, text, emojis, look, scene: 'sun', width: 520, height: 180 }
      return {
        space: adSpaces.category,
        categoryId: id,
        pictures: [makeLinkedPicture(drawn, { type: linkTypes.category, ref: [{ id }] })],
      }
    }),
  ...[adSpaces.memberCentre, adSpaces.paid, adSpaces.wallet, adSpaces.coupons, adSpaces.points].map((space): Advert => {
    const poster: Poster = {
      title: '积分当钱花',
      text: '好物0元兑',
      button: '去兑换',
      emojis: ['🎁', '🪙', '🧸'],
      look: 'orange',
      scene: 'plain',
      width: 750,
      height: 240,
    }
    const pictures = [makeLinkedPicture(poster, linkToPage('积分商城首页'))]
    // The points space gets a second picture. `wheel` is spread last, so it replaces the title,
    // text, button and emojis, while the look, scene and size stay those of the first poster.
    if (space === adSpaces.points)
      pictures.push(makeLinkedPicture({ ...poster, ...wheel }, linkToPrizeGame('lucky-turntable')))
    return { space, style: adStyles.low, pictures }
  }),
]
