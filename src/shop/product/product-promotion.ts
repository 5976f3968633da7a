import { priceScenes } from '@/api/codes/product'
import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import { withCoordinatesInTime } from '@/api/map'
import { getProductSaleArea, type MpPriceStock } from '@/api/price'
import type { HermesContext, ProductHermesBelt } from '@/api/product'
import type { SelfStation } from '@/api/station'
import type { Id, PositionInfo } from '@/api/types'
import { loadOpenStation } from '@/shop/station/current-station'
import { getMapInfo } from '@/store/shop'
import { areaName } from '@/utils/area-name'
import { logUnlessRefused } from '@/utils/failures'
import { formatTime } from '@/utils/server-time'

/**
 * Place for which a product's price and stock are loaded: the delivery address, or the station where the shopper picks
 * the product up.
 */
export type ProductPlace = PositionInfo & Partial<SelfStation>

/** Whether the goods of a promotion must be picked up at a station, as in some neighbours' purchases. */
export const needsPickup = (hermes?: HermesContext) => Number(hermes?.hermesSubType) === HermesType.communityPickup

export function placeOfStation(station: SelfStation): ProductPlace {
  const { province, city, region, lat, lng } = station
  return {
    ...station,
    address: areaName([province, city, region]),
    provinceName: province,
    cityName: city,
    regionName: region,
    latitude: lat,
    longitude: lng,
  }
}

/**
 * Returns the station where the goods of a promotion are picked up. Returns `undefined` if they are delivered, or if
 * the station can't be loaded, in which case the checkout asks for one.
 */
export async function loadPickupStation(hermes?: HermesContext): Promise<ProductPlace | undefined> {
  if (!needsPickup(hermes)) return
  try {
    const station = await loadOpenStation(getMapInfo(), hermes?.hermesId)
    return station && placeOfStation(station)
  } catch (error) {
    logUnlessRefused('station of the goods', error)
  }
}

/**
 * Whether a place is outside the area where a product is sold. For goods that are picked up, the place is the pickup
 * station.
 */
export async function isOutsideSaleArea(
  place: ProductPlace,
  product: { mpId: Id; storeId?: Id },
  hermes?: HermesContext,
) {
  const pickupQuery = needsPickup(hermes) ? { selfStationId: place.selfStationId, hermesId: hermes?.hermesId } : {}
  const { data } = await getProductSaleArea({ ...product, ...pickupQuery }, await withCoordinatesInTime(place))
  return !!data?.canAreaNotSale
}

/**
 * Returns the params for requesting a product's promotion. With the promotion's id, the response includes the price of
 * a flash sale that hasn't started.
 */
export function promotionQueryFor(hermes?: HermesContext, isPoints = false) {
  const type = Number(hermes?.hermesType)
  const isForGroup = type === HermesType.communityGroup
  return {
    sceneType: isForGroup ? priceScenes.communityGroup : isPoints ? priceScenes.points : priceScenes.usual,
    hermesId: isForGroup || type === HermesType.seckill ? hermes?.hermesId : undefined,
  }
}

export interface ButtonCaption {
  text?: string
  /** Price that the button shows after its text. If the button has no text, the price is above the note. */
  price?: number | null
  /** Second line of the button, in smaller letters. */
  note?: string
}

const formatPromotionTime = (time?: string | number | null) => (time ? formatTime(time, 'MM.DD HH:mm:ss') : '')

/**
 * Returns the text with the start time of an announced promotion, or an empty text. Until the start, the product's page
 * shows only one button, which has this text.
 */
export const promotionStartText = (sku: Partial<MpPriceStock> = {}, product: Partial<MpPriceStock> = {}) =>
  sku.hermesStatus === hermesStatuses.announced
    ? `${formatPromotionTime(sku.hermesStartTime ?? product.hermesStartTime)}开始`
    : ''

/**
 * Whether the shopper pays only a deposit now, as in some presales. The promotion's subtype comes from the product's
 * price or, if missing there, from `belt`.
 */
export const paysOnlyDepositNow = (
  { hermesType, hermesSubType }: Partial<MpPriceStock>,
  belt?: ProductHermesBelt | null,
) => hermesType === HermesType.preSale && (hermesSubType ?? belt?.singleHermesSubType) === HermesType.preSaleDeposit

/** Returns the text that a variant's promotion puts on a button, or `undefined` if the button keeps its usual text. */
export function promotionButtonCaption(
  button: string,
  sku: Partial<MpPriceStock> = {},
  belt?: ProductHermesBelt | null,
): ButtonCaption | undefined {
  if (sku.hermesType === HermesType.preSale) {
    const { presell, endTime } = belt ?? {}
    const isDeposit = paysOnlyDepositNow(sku, belt)
    const text = isDeposit ? '立即付定金' : '立即购买'
    if (!presell) return { text } // the deposit loads a little later than the price
    const note = `${formatPromotionTime(presell.depositEndTime || endTime)}结束`
    return isDeposit ? { text, price: presell.deposit, note } : { text, note }
  }
  if (sku.hermesType !== HermesType.groupBuy) return
  if (button === 'initiateCollage') return { price: sku.hermesPrice, note: '发起拼团' }
  if (button === 'oneCollage') return { price: sku.salePriceWithTax, note: '一人团' }
}
