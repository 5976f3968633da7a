import type { SearchStore } from '@/api/search'
import { rateFlags } from '@/api/codes/search'
import type { StoreDelivery, StoreDetail } from '@/api/store'
import { listOf, defineAlternatives, services } from '../../service'
import {
  addressOf,
  couponKinds,
  couponOffers,
  distance,
  followersOf,
  isFollowed,
  luckyNumber,
  storeOf,
  storeProducts,
  type CouponOffer,
  type Member,
  type Store,
} from '../../world'
import { goodsRow } from '../product/info'
import { couponRow, isOfUse } from '../coupon'
import { sortGoods } from '../search/find'

interface Point {
  latitude?: unknown
  longitude?: unknown
}

/**
 * Returns the coordinates in a request, such as the shopper's position or those of a delivery address. `undefined` if
 * there are none.
 */
export const pointOf = ({ latitude, longitude }: Point) =>
  latitude && longitude ? { latitude: Number(latitude), longitude: Number(longitude) } : undefined

/**
 * Returns the distance in metres from the place in a request to a store or pickup station, or `undefined` if the
 * request names no place.
 */
export function metresTo(store: Pick<Store, 'latitude' | 'longitude'>, shopper: Point) {
  const point = pointOf(shopper)
  return point && Math.round(distance(store, point) * 1000)
}

export function couponText({ subType, useLimit, faceValue }: CouponOffer) {
  const condition = useLimit ? `满${useLimit}` : ''
  if (subType === couponKinds.rate) return `${condition}打${faceValue}折`
  return subType === couponKinds.luck ? `${condition}最高减${faceValue.split('~')[1]}` : `${condition}减${faceValue}`
}

/** Returns short texts about the store's own coupons. Coupons that the member has used up are left out. */
const tagsOf = ({ id }: Store, member?: Member) =>
  couponOffers
    .filter((offer) => offer.storeIds?.includes(id) && isOfUse(couponRow(offer, member)))
    .map((offer) => ({ tagName: couponText(offer) }))

/** Returns a store's ratings for service, delivery and goods. */
function ratingsOf({ id, rate }: Store) {
  const [storeServiceRate, storeLogisticsRate, storeProductRate] = ['service', 'logistics', 'goods'].map((of) => {
    const own = Math.min(rate + luckyNumber(-2, 2, `store-${of}`, id) / 10, 5)
    return {
      rate: Number(own.toFixed(1)),
      rateFlag: own >= 4.7 ? rateFlags.high : own >= 4.4 ? rateFlags.middling : rateFlags.low,
    }
  })
  return { storeServiceRate, storeLogisticsRate, storeProductRate }
}

/** Returns a store's ratings for its own page, where the fields have another form than in lists. */
const plainRatings = (store: Store) =>
  Object.fromEntries(
    Object.entries(ratingsOf(store)).flatMap(([name, { rate, rateFlag }]) => [
      [name, rate],
      [`${name}Flag`, '低中高'[rateFlag]],
    ]),
  )

export function storeRow(
  store: Store,
  query: Record<string, any>,
  member?: Member,
): SearchStore & { storeType: string; distance?: number } {
  const metres = metresTo(store, query)
  return {
    storeId: store.id,
    storeName: store.name,
    logoUrl: store.logo,
    signboardPic: store.signboard,
    storeType: store.isOwn ? '直营' : '',
    storeStatus: 1,
    channelCode: store.channelCode,
    storeRate: store.rate,
    favoriteNum: followersOf(store),
    isFavorite: isFollowed(store, member),
    monthSalesOrderNum: store.monthlySales,
    ...ratingsOf(store),
    seniority: luckyNumber(1, 9, 'store-age', store.id),
    optionTagList: tagsOf(store, member),
    address: addressOf(store),
    distance: metres,
    awayFrom: metres === undefined ? undefined : metres < 1000 ? `${metres}m` : (metres / 1000).toFixed(1),
    deliveryTime: store.delivery?.minutes,
    areaRange: store.delivery?.range,
    minPrice: store.delivery?.minAmount,
    distributionPrice: store.delivery?.fee,
    productList: Number(query.showProduct)
      ? sortGoods(storeProducts(store.id), { ...query, sortType: query.productSortType })
          .slice(0, 10)
          .map(goodsRow)
      : undefined,
  }
}

/** Returns 1 if a delivery costs a fee, and 2 if it is free. */
export const priceTypeOf = ({ fee }: NonNullable<Store['delivery']>) => (fee ? 1 : 2)

export const alternatives = defineAlternatives({
  'GET /membra-web/frontapi/store/home/info/get'({ data }) {
    if (data) data.channelCode = storeOf(data.storeId)?.channelCode
  },
})

export default services({
  'GET /membra-web/frontapi/store/home/info/get': ({ query, member }): StoreDetail | undefined => {
    const store = storeOf(query.storeId)
    if (!store) return undefined
    const { province, city, district } = store.place
    return {
      storeId: store.id,
      orgId: store.id,
      storeName: store.name,
      storeType: store.isOwn ? 2 : 1,
      logoUrl: store.logo,
      signboardPic: store.signboard,
      shortDesc: store.about,
      announcement: store.notice,
      rate: store.rate,
      ...plainRatings(store),
      monthSalesOrderNum: store.monthlySales,
      favoriteNum: followersOf(store),
      isFavorite: isFollowed(store, member),
      latitude: store.latitude,
      longitude: store.longitude,
      distance: metresTo(store, query),
      addressTagProvince: province.name,
      addressTagCity: city.name,
      addressTagDistrict: district.name,
      addressTagStreet: '',
      addressTagAddress: store.street,
      brandNameList: [...new Set(storeProducts(store.id).map(({ brand }) => brand))],
      optionTagList: tagsOf(store, member),
    }
  },

  'GET /hermes-web/frontapi/common/store/tag/list': ({ query, member }) =>
    listOf(query.ids).flatMap((id) => {
      const store = storeOf(id)
      return store ? { id: store.id, optionTagList: tagsOf(store, member) } : []
    }),

  'GET /membra-web/frontapi/store/search/info/list': ({ query }): StoreDelivery[] =>
    listOf(query.storeIdList).flatMap((storeId) => {
      const { id, delivery } = storeOf(storeId) ?? {}
      if (!id || !delivery) return []
      const { minAmount, fee } = delivery
      return { id, minPrice: minAmount, distributionPrice: fee, distributionPriceType: priceTypeOf(delivery) }
    }),
})
