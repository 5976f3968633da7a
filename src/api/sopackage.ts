import { postWithRetry } from '@/utils/sending'
import { getList, getRecord } from './requests'
import type { CodeOf, Paging } from './types'

/** States of a parcel to a pickup station. A list is requested with one of these states, or with 0 for all parcels. */
export const parcelStatuses = { expected: 1, received: 2 } as const

export interface SoItemInfo {
  productPicPath?: string
  productName?: string
  standard?: string
  productPriceSale: number
  /** Number of pieces in this parcel. */
  productItemOutNum: number
}

/** A parcel that is sent to a pickup station. */
export interface SopackageInfo {
  packageCode: string
  receiveStatus: CodeOf<typeof parcelStatuses>
  receiveStatusStr?: string
  /** Number of pieces in the parcel. */
  productItemNum: number
  /**
   * All products in the parcel. In a list of parcels, a single product is shown with its name, and several products are
   * shown by their pictures only.
   */
  itemList?: SoItemInfo[]
  /** Events of the parcel, latest first. `deliveryRemark` is the state in a word. `remark` says what has happened. */
  deliveryList?: { deliveryRemark?: string; remark?: string; logisticsTime?: string }[]
  /** Time at which the parcel was sent. */
  orderLogisticsTime?: string
  /** Time at which the pickup station received the parcel. */
  deliveryTime?: string
  warehouseName?: string
  warehouseAddress?: string
  pickupAddressUserName?: string
  pickupAddressUserMobile?: string
  pickupAddressDetail?: string
  /** Codes of the orders whose goods are in the parcel. */
  relevanceOrderCodes?: string[]
  fullGoodReceiverAddress?: string
  goodReceiverMobile?: string
  goodReceiverName?: string
}

/** Returns the parcels for the captain's own pickup station. */
export const getSopackageInfoList = (data: Paging & { status: CodeOf<typeof parcelStatuses> }) =>
  getList<SopackageInfo>('/hermes-web/frontapi/mysopackage/package/list', data)
/** Reports that parcels have arrived at the pickup station. */
export const postSopackageReceive = (data: { soPackageDTOList: { packageCode: string }[] }) =>
  postWithRetry('/hermes-web/frontapi/mysopackage/receive/update', data)
export const getSopackageInfoGet = (data: { packageCode: string }) =>
  getRecord<SopackageInfo>('/hermes-web/frontapi/mysopackage/package/get', data)
/** Returns the products in a parcel. After a failure, the page shows the reason in place of the products. */
export const getSopackageInfoListSoPackageItem = (data: Paging & { packageCode: string }) =>
  getList<SoItemInfo>('/hermes-web/frontapi/mysopackage/item/list', data)
