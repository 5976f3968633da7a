/*
 * Builds what shoppers see of a store: its own page, its row in lists, its coupon tags and its
 * delivery terms. Handlers look the store up by the ID in the request and pass it to shared
 * helpers, so that ratings, followers and coupon texts agree between the page and the lists.
 * Distances depend on the coordinates in the request, and coupon tags and the favourite mark on
 * the member, who may be absent.
 */
import type { SearchStore } from '@/api/search'
import { storeRatingLevels } from '@/api/codes/search'
import type { StoreDelivery, StoreDetail } from '@/api/store'
import { toList, defineAlternatives, defineServices } from '../../service'
import {
  fullAddressOf,
  discountKinds,
  couponOffers,
  distanceInKm,
  followerCountOf,
  isFollowedBy,
  seededInteger,
  storeById,
  storeProducts,
  type CouponOffer,
  type Member,
  type Store,
} from '../../world'
import { goodsRow } from '../product/info'
import { couponOfferRow, isReceivedOrReceivable } from '../coupon'
import { sortGoods } from '../search/find'

interface Point {
  latitude?: unknown
  longitude?: unknown
}

/**
 * Returns the coordinates in a request, such as the shopper's position or those of a delivery address. `undefined` if
 * there are none.
 */
export const coordinatesOf = ({ latitude, longitude }: Point) =>
  latitude && longitude ? { latitude: Number(latitude), longitude: Number(longitude) } : undefined

/**
 * Returns the distance in metres from the place in a request to a store or pickup station, or `undefined` if the
 * request names no place.
 */
export function metresTo(store: Pick<Store, 'latitude' | 'longitude'>, shopper: Point) {
  const point = coordinatesOf(shopper)
  // Without a point, `&&` passes `undefined` on, so callers can tell an unknown distance from 0
  // metres. Kilometres become whole metres: 1.2346 km gives 1235.
  return point && Math.round(distanceInKm(store, point) * 1000)
}

/**
 * Puts the minimum spend, if there is one, before the discount: a limit of 100 and a value of 20
 * give 满100减20. A luck coupon's value must be a range with a tilde, of which only the upper end is
 * shown, so 5~50 gives 最高减50.
 */
export function couponText({ subType, useLimit, faceValue }: CouponOffer) {
  const condition = useLimit ? `满${useLimit}` : ''
  if (subType === discountKinds.rate) return `${condition}打${faceValue}折`
  return subType === discountKinds.luck ? `${condition}最高减${faceValue.split('~')[1]}` : `${condition}减${faceValue}`
}

/** Returns short texts about the store's own coupons. Coupons that the member has used up are left out. */
const couponTagsOf = ({ id }: Store, member?: Member) =>
  couponOffers
    .filter((offer) => offer.storeIds?.includes(id) && isReceivedOrReceivable(couponOfferRow(offer, member)))
    .map((offer) => ({ tagName: couponText(offer) }))

/**
 * Derives three ratings from the store's overall one, each with a level. The store page uses the
 * level as an index into 低中高, so the levels must be numbered 0, 1 and 2 from low to high.
 */
function storeRatingsOf({ id, rate }: Store) {
  // The order of these words must match the names on the left. Each word is also part of the seed,
  // which gives each rating its own offset.
  const [storeServiceRate, storeLogisticsRate, storeProductRate] = ['service', 'logistics', 'goods'].map((of) => {
    // The offset is in tenths and the sum is capped at 5. A store rated 4.9 with an offset of 2
    // gets 5 instead of 5.1, and one rated 4.8 with an offset of -3 tenths can't occur, as the
    // lowest offset is -2.
    const own = Math.min(rate + seededInteger(-2, 2, `store-${of}`, id) / 10, 5)
    return {
      rate: Number(own.toFixed(1)),
      rateFlag: own >= 4.7 ? storeRatingLevels.high : own >= 4.4 ? storeRatingLevels.middling : storeRatingLevels.low,
    }
  })
  return { storeServiceRate, storeLogisticsRate, storeProductRate }
}

/** Returns a store's ratings in the form that its own page needs. */
const ratingsForStorePage = (store: Store) =>
  Object.fromEntries(
    Object.entries(storeRatingsOf(store)).flatMap(([name, { rate, rateFlag }]) => [
      [name, rate],
      [`${name}Flag`, '低中高'[rateFlag]],
    ]),
  )

/**
 * Builds a store's row for lists. `query` serves two purposes: its coordinates give the distance,
 * and its product settings decide whether up to ten goods are added and how they are sorted, with
 * `productSortType` taking the place of `sortType`. `distance` is a number in metres, while
 * `awayFrom` is text: 850 gives 850m, and 1530 gives 1.5, in kilometres and without a unit.
 */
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
    favoriteNum: followerCountOf(store),
    isFavorite: isFollowedBy(store, member),
    monthSalesOrderNum: store.monthlySales,
    ...storeRatingsOf(store),
    seniority: seededInteger(1, 9, 'store-age', store.id),
    optionTagList: couponTagsOf(store, member),
    address: fullAddressOf(store),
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
export const deliveryPriceTypeOf = ({ fee }: NonNullable<Store['delivery']>) => (fee ? 1 : 2)

export const alternatives = defineAlternatives({
  'GET /membra-web/frontapi/store/home/info/get'({ data }) {
    // The handler for this route returns no data for an unknown store, so there may be nothing to
    // add the channel to.
    if (data) data.channelCode = storeById(data.storeId)?.channelCode
  },
})

export default defineServices({
  'GET /membra-web/frontapi/store/home/info/get': ({ query, member }): StoreDetail | undefined => {
    const store = storeById(query.storeId)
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
      ...ratingsForStorePage(store),
      monthSalesOrderNum: store.monthlySales,
      favoriteNum: followerCountOf(store),
      isFavorite: isFollowedBy(store, member),
      latitude: store.latitude,
      longitude: store.longitude,
      distance: metresTo(store, query),
      addressTagProvince: province.name,
      addressTagCity: city.name,
      addressTagDistrict: district.name,
      addressTagStreet: '',
      addressTagAddress: store.street,
      brandNameList: [...new Set(storeProducts(store.id).map(({ brand }) => brand))],
      optionTagList: couponTagsOf(store, member),
    }
  },

  'GET /hermes-web/frontapi/common/store/tag/list': ({ query, member }) =>
    toList(query.ids).flatMap((id) => {
      // An unknown ID adds nothing, so the answer can be shorter than the list of IDs. Callers
      // have to match rows by `id`, not by position.
      const store = storeById(id)
      return store ? { id: store.id, optionTagList: couponTagsOf(store, member) } : []
    }),

  'GET /membra-web/frontapi/store/search/info/list': ({ query }): StoreDelivery[] =>
    toList(query.storeIdList).flatMap((storeId) => {
      // The empty object lets an unknown store be destructured, so that one check below drops both
      // unknown stores and stores without delivery.
      const { id, delivery } = storeById(storeId) ?? {}
      if (!id || !delivery) return []
      const { minAmount, fee } = delivery
      return { id, minPrice: minAmount, distributionPrice: fee, distributionPriceType: deliveryPriceTypeOf(delivery) }
    }),
})
