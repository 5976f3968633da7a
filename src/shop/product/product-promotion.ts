import { priceScenes } from '@/api/codes/product'
import { hermesStatuses, HermesType } from '@/api/codes/promotion'
import { withPointInTime } from '@/api/map'
import { getProductSaleArea, type MpPriceStock } from '@/api/price'
import type { HermesContext, ProductHermesBelt } from '@/api/product'
import type { SelfStation } from '@/api/station'
import type { Id, PositionInfo } from '@/api/types'
import { openStation } from '@/shop/station/current-station'
import { getMapInfo } from '@/store/shop'
import { areaName } from '@/utils/area-name'
import { noteFailure } from '@/utils/failures'
import { formatTime } from '@/utils/server-time'

/** Where a product goes to: an address, or the station where it is picked up. */
export type ProductPlace = PositionInfo & Partial<SelfStation>

/** What neighbours buy together may have to be fetched. */
export const isPickup = (hermes?: HermesContext) => Number(hermes?.hermesSubType) === HermesType.communityPickup

export function stationPlace(station: SelfStation): ProductPlace {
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

/** Where they are picked up; nothing where they are sent. Where no station can be had, the checkout asks for it. */
export async function stationOf(hermes?: HermesContext): Promise<ProductPlace | undefined> {
  if (!isPickup(hermes)) return
  try {
    const station = await openStation(getMapInfo(), hermes?.hermesId)
    return station && stationPlace(station)
  } catch (error) {
    noteFailure('station of the goods', error)
  }
}

/** Whether a product can't be had in a place, in the promotion in which it is offered. */
export async function isUnsoldIn(place: ProductPlace, product: { mpId: Id; storeId?: Id }, hermes?: HermesContext) {
  const pickup = isPickup(hermes) ? { selfStationId: place.selfStationId, hermesId: hermes?.hermesId } : {}
  const { data } = await getProductSaleArea({ ...product, ...pickup }, await withPointInTime(place))
  return !!data?.canAreaNotSale
}

/** By what its promotion is asked for. Of a flash sale to come, too, it is told what the product will cost. */
export function promotionQuestion(hermes?: HermesContext, isPoints = false) {
  const type = Number(hermes?.hermesType)
  const isForGroup = type === HermesType.communityGroup
  return {
    sceneType: isForGroup ? priceScenes.communityGroup : isPoints ? priceScenes.points : priceScenes.usual,
    hermesId: isForGroup || type === HermesType.seckill ? hermes?.hermesId : undefined,
  }
}

export interface Caption {
  text?: string
  /** After the text or, alone, above the note. */
  price?: number | null
  /** A second, smaller line. */
  note?: string
}

const momentOf = (time?: string | number | null) => (time ? formatTime(time, 'MM.DD HH:mm:ss') : '')

/** On the one button that there is before a promotion has started; empty at any other time. */
export const startText = (sku: Partial<MpPriceStock> = {}, product: Partial<MpPriceStock> = {}) =>
  sku.hermesStatus === hermesStatuses.announced ? `${momentOf(sku.hermesStartTime ?? product.hermesStartTime)}开始` : ''

/** Of a pre-sale only the deposit is paid now. Where its price doesn't say so, the promotion does. */
export const takesDeposit = ({ hermesType, hermesSubType }: Partial<MpPriceStock>, belt?: ProductHermesBelt | null) =>
  hermesType === HermesType.preSale && (hermesSubType ?? belt?.singleHermesSubType) === HermesType.preSaleDeposit

/** What the promotion of a SKU writes on a button that buys it; nothing where the button keeps its own text. */
export function promotionCaption(
  button: string,
  sku: Partial<MpPriceStock> = {},
  belt?: ProductHermesBelt | null,
): Caption | undefined {
  if (sku.hermesType === HermesType.preSale) {
    const { presell, endTime } = belt ?? {}
    const isDeposit = takesDeposit(sku, belt)
    const text = isDeposit ? '立即付定金' : '立即购买'
    if (!presell) return { text } // how much comes a moment after the price
    const note = `${momentOf(presell.depositEndTime || endTime)}结束`
    return isDeposit ? { text, price: presell.deposit, note } : { text, note }
  }
  if (sku.hermesType !== HermesType.groupBuy) return
  if (button === 'initiateCollage') return { price: sku.hermesPrice, note: '发起拼团' }
  if (button === 'oneCollage') return { price: sku.salePriceWithTax, note: '一人团' }
}
