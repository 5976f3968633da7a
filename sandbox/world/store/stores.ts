/*
 * Builds the sandbox's list of stores once, when the module loads, and offers lookups on it. A
 * general factory fills in defaults, and the one for nearby stores calls it with its own channel,
 * texts and delivery terms. Figures such as ratings and sales are seeded with the store's id, so
 * they are the same at every start. The list is a plain array rather than a `table`, so
 * `resetTables` doesn't restore it.
 */
import { salesChannels } from '@/api/codes/store'
import type { CodeOf } from '@/api/types'
import { logoPictureUrl, posterPictureUrl, type Tone } from '../../pictures/picture-urls'
import { seededRandom, seededInteger } from '../tools/seeded-random'
import { placeAt, placeNameOf, type Place } from '../address/regions'

export interface Store {
  id: number
  name: string
  channelCode: CodeOf<typeof salesChannels>
  /** Whether the retailer runs the store itself. */
  isOwn: boolean
  /** Names of the top-level categories whose products belong to this store. No products belong to nearby stores. */
  sells: string[]
  latitude: number
  longitude: number
  place: Place
  street: string
  logo: string
  signboard: string
  about: string
  notice: string
  /**
   * From 4.6 to 5.0 in steps of 0.1, unless a store sets its own: a seeded 47 gives 4.7.
   */
  rate: number
  favoriteNum: number
  monthlySales: number
  /**
   * Delivery by rider, which only nearby stores offer:
   * - `range`: distance in km within which shoppers find the store and its goods, unless they look for a store to visit
   * - `fee`: price of a delivery in yuan. Each km beyond `range` costs more.
   * - `minAmount`: smallest order in yuan
   * - `minutes`: time that a delivery takes
   */
  delivery?: { range: number; minAmount: number; fee: number; minutes: number }
}

/**
 * `fields` is spread last, so whatever the caller passes replaces the default. The default `about`
 * lists `sells`, so a store without `sells` has to bring its own `about`, or the text would
 * contain "undefined".
 */
const makeStore = (
  id: number,
  name: string,
  sign: string,
  tone: Tone,
  emoji: string,
  [latitude, longitude, street]: [number, number, string],
  fields: Partial<Store>,
): Store => ({
  id,
  name,
  channelCode: salesChannels.shipping,
  isOwn: false,
  sells: [],
  latitude,
  longitude,
  place: placeAt(latitude, longitude),
  street,
  logo: logoPictureUrl(sign, tone),
  signboard: posterPictureUrl({
    title: '',
    emojis: [emoji, emoji, emoji],
    look: tone === 'brand' ? 'red' : tone,
    width: 702,
    height: 260,
  }),
  about: `主营${fields.sells?.join('、')}，每一件都由我们自己挑选、验货和发出。`,
  notice: '全场正品保障，七天无理由退换，下单后24小时内发货。',
  rate: seededInteger(46, 50, 'store-rate', id) / 10,
  favoriteNum: seededInteger(800, 60_000, 'store-fans', id),
  monthlySales: seededInteger(300, 20_000, 'store-sales', id),
  ...fields,
})

/**
 * The id decides the terms: `minAmount` is 20, 30 or 40 yuan, and `fee` is 0 if its seeded number
 * is below 0.4, or else 3 to 6 yuan.
 */
const makeNearbyStore = (id: number, name: string, place: [number, number, string]): Store =>
  makeStore(id, `Lumeno鲜选·${name}`, '鲜', 'fresh', '🛒', place, {
    channelCode: salesChannels.nearby,
    isOwn: true,
    about: '开在您家附近的生鲜店：每天清晨进货，下单后马上送到。',
    notice: '新鲜到店，最快30分钟送达，营业时间 08:00-22:00。',
    monthlySales: seededInteger(200, 3000, 'store-sales', id),
    delivery: {
      range: 5,
      minAmount: seededInteger(2, 4, 'min', id) * 10,
      fee: seededRandom('fee', id) < 0.4 ? 0 : seededInteger(3, 6, 'fee-size', id),
      minutes: seededInteger(28, 45, 'minutes', id),
    },
  })

/**
 * Changing an id here also changes the store's seeded figures.
 */
export const stores: Store[] = [
  makeStore(1001, 'Lumeno自营旗舰店', 'L', 'brand', '🛍️', [31.2356, 121.5065, '世纪大道100号'], {
    isOwn: true,
    sells: ['美妆个护', '母婴玩具', '图书文具'],
  }),
  makeStore(1002, '果园里鲜果旗舰店', '果', 'fruit', '🍊', [30.2871, 120.1303, '文二路391号'], { sells: ['水果鲜花'] }),
  makeStore(1003, '山野集生鲜专营店', '野', 'fresh', '🥬', [31.2989, 120.5853, '人民路1200号'], {
    sells: ['肉蛋蔬菜'],
  }),
  makeStore(1004, '知味堂食品旗舰店', '味', 'snack', '🍪', [28.1941, 112.9763, '解放西路188号'], {
    sells: ['零食粮油', '酒水饮料'],
  }),
  makeStore(1005, '云织服饰旗舰店', '织', 'clothes', '👗', [23.1291, 113.2644, '中山五路68号'], {
    sells: ['服饰内衣'],
  }),
  makeStore(1006, '行者鞋包旗舰店', '行', 'bags', '👟', [24.9139, 118.5858, '丰泽街361号'], {
    sells: ['鞋靴箱包', '运动户外'],
  }),
  makeStore(1007, '星野数码旗舰店', '星', 'digital', '📱', [22.5411, 114.0859, '深南中路2070号'], {
    sells: ['手机数码'],
  }),
  makeStore(1008, '小满家居生活馆', '满', 'home', '🛋️', [23.0218, 113.1219, '汾江中路75号'], { sells: ['家居厨具'] }),
  makeNearbyStore(2001, '陆家嘴店', [31.2383, 121.5012, '陆家嘴环路1000号']),
  makeNearbyStore(2002, '国贸店', [39.9087, 116.4605, '建国门外大街1号']),
  makeNearbyStore(2003, '天河店', [23.1322, 113.3272, '天河路208号']),
  makeNearbyStore(2004, '福田店', [22.5353, 114.0549, '福华三路118号']),
  makeNearbyStore(2005, '武林店', [30.2708, 120.1634, '体育场路229号']),
  makeNearbyStore(2006, '春熙路店', [30.6571, 104.0805, '红星路三段1号']),
]

/**
 * Filtered once at load, so a store added to `stores` later would be missing here.
 */
export const nearbyStores = stores.filter(({ channelCode }) => channelCode === salesChannels.nearby)

/**
 * `Number` lets ids arrive as text: "1001" finds store 1001. An `undefined` id becomes NaN, which
 * equals no id, so nothing is found.
 */
export const storeById = (id: unknown) => stores.find((store) => store.id === Number(id))

export const fullAddressOf = ({ place, street }: Pick<Store, 'place' | 'street'>) => placeNameOf(place) + street
