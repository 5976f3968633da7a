import { postAgain } from '@/utils/sending'
import { getList, getRecord } from './ask'
import type { CodeOf, Paging } from './types'

/** Of parcels to a station; the list is asked for one of them, or with 0 for all. */
export const parcelStatuses = { expected: 1, received: 2 } as const

export interface SoItemInfo {
  productPicPath?: string
  productName?: string
  standard?: string
  productPriceSale: number
  /** In this parcel. */
  productItemOutNum: number
}

/** A parcel on its way to a pickup station. */
export interface SopackageInfo {
  packageCode: string
  receiveStatus: CodeOf<typeof parcelStatuses>
  receiveStatusStr?: string
  /** Pieces. */
  productItemNum: number
  /** All that is in it: lists count the kinds. */
  itemList?: SoItemInfo[]
  /** The latest first: the state in a word, and what has happened. */
  deliveryList?: { deliveryRemark?: string; remark?: string; logisticsTime?: string }[]
  /** When it was sent, and when the station received it. */
  orderLogisticsTime?: string
  deliveryTime?: string
  warehouseName?: string
  warehouseAddress?: string
  pickupAddressUserName?: string
  pickupAddressUserMobile?: string
  pickupAddressDetail?: string
  /** The orders whose goods are in it. */
  relevanceOrderCodes?: string[]
  fullGoodReceiverAddress?: string
  goodReceiverMobile?: string
  goodReceiverName?: string
}

/** The parcels for the captain's pickup station. */
export const getSopackageInfoList = (data: Paging & { status: CodeOf<typeof parcelStatuses> }) =>
  getList<SopackageInfo>('/hermes-web/frontapi/mysopackage/package/list', data)
/** Tells that parcels have arrived. */
export const postSopackageReceive = (data: { soPackageDTOList: { packageCode: string }[] }) =>
  postAgain('/hermes-web/frontapi/mysopackage/receive/update', data)
export const getSopackageInfoGet = (data: { packageCode: string }) =>
  getRecord<SopackageInfo>('/hermes-web/frontapi/mysopackage/package/get', data)
/** What is in a parcel. Its page tells in their place why the goods aren't there. */
export const getSopackageInfoListSoPackageItem = (data: Paging & { packageCode: string }) =>
  getList<SoItemInfo>('/hermes-web/frontapi/mysopackage/item/list', data)
