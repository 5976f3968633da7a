// Calls for the member's favourite products and stores. `entityId` is the `mpId` of a product or a variant, or the
// `storeId` of a store.
import { postWithRetry } from '@/utils/sending'
import { getList, getRecord } from './requests'
import type { SearchGoods } from './search'
import type { Amount, Id, Paging } from './types'

export interface FavoriteStore {
  storeId: Id
  storeName?: string
  storeTypeStr?: string
  logoUrl?: string
  channelCode?: string
  /** Minimum order amount for delivery, in yuan, as in `StoreDelivery`. */
  minPrice?: Amount
  /** Delivery fee in yuan. */
  distributionPrice?: Amount
  /** Delivery time in minutes. */
  deliveryTime?: number
  /** Distance in metres. */
  distance?: number | string
  /** 0 if the store is closed now. */
  storeStatus?: number
  /** Number of people who follow the store. */
  favoriteNum?: number
  /** Rating from 0 to 5 stars. */
  score?: number
  /** Whether the member has pinned the store to the top of the list. */
  isSpecialFocus?: boolean | number
  [field: string]: unknown
}

/** Returns the member's favourite products, the latest first. `areaCode` is the province's code. */
export const favoriteProductList = (data: Paging & { areaCode?: Id; productName?: string }) =>
  getList<SearchGoods>('/crm-web/frontapi/member/favorite/product/list', data)
/** Returns whether the product is a favourite. */
export const favoriteProductGet = (data: { entityId: Id }) =>
  getRecord<{ isFavorite: boolean | number }>('/crm-web/frontapi/member/favorite/product/get', data)
export const favoriteProductAdd = (data: { entityId: Id }) =>
  postWithRetry('/crm-web/frontapi/member/favorite/product/add', data)
export const favoriteProductBatchAdd = (data: { entityIds: Id[] }) =>
  postWithRetry('/crm-web/frontapi/member/favorite/product/batchAdd', data)
export const favoriteProductDelete = (data: { entityIds: Id[] }) =>
  postWithRetry('/crm-web/frontapi/member/favorite/product/delete', data)
export const favoriteStoreList = (
  data: Paging & { latitude?: number; longitude?: number; storeName?: string; channelCode?: string },
) => getList<FavoriteStore>('/crm-web/frontapi/member/favorite/store/list', data)
export const favoriteStoreAdd = (data: { entityId: Id }) =>
  postWithRetry('/crm-web/frontapi/member/favorite/store/add', data)
export const favoriteStoreDelete = (data: { entityIds: Id[] }) =>
  postWithRetry('/crm-web/frontapi/member/favorite/store/delete', data)
/** Pins a store to the top of the member's list. */
export const favoriteStoreSpecialAdd = (data: { entityId: Id }) =>
  postWithRetry('/crm-web/frontapi/member/favorite/store/special/add', data)
export const favoriteStoreSpecialDelete = (data: { entityIds: Id[] }) =>
  postWithRetry('/crm-web/frontapi/member/favorite/store/special/delete', data)
