import { postAgain } from '@/utils/sending'
import { getList, getRecord } from './ask'
import type { SearchGoods } from './search'
import type { Amount, Id, Paging } from './types'

export interface FavoriteStore {
  storeId: Id
  storeName?: string
  storeTypeStr?: string
  logoUrl?: string
  channelCode?: string
  /** As `StoreDelivery` tells it. */
  minPrice?: Amount
  /** For the delivery. */
  distributionPrice?: Amount
  /** In minutes. */
  deliveryTime?: number
  /** In metres. */
  distance?: number | string
  /** 0: closed now. */
  storeStatus?: number
  /** How many follow it. */
  favoriteNum?: number
  /** Of 5 stars. */
  score?: number
  /** Pinned to the top. */
  isSpecialFocus?: boolean | number
  [field: string]: unknown
}

/**
 * The latest favourites come first. `areaCode` is the province's. Elsewhere an `entityId` is a product's `mpId`, also a
 * variant's, or a store's `storeId`.
 */
export const favoriteProductList = (data: Paging & { areaCode?: Id; productName?: string }) =>
  getList<SearchGoods>('/crm-web/frontapi/member/favorite/product/list', data)
/** Whether the product is a favourite. */
export const favoriteProductGet = (data: { entityId: Id }) =>
  getRecord<{ isFavorite: boolean | number }>('/crm-web/frontapi/member/favorite/product/get', data)
export const favoriteProductAdd = (data: { entityId: Id }) =>
  postAgain('/crm-web/frontapi/member/favorite/product/add', data)
export const favoriteProductBatchAdd = (data: { entityIds: Id[] }) =>
  postAgain('/crm-web/frontapi/member/favorite/product/batchAdd', data)
export const favoriteProductDelete = (data: { entityIds: Id[] }) =>
  postAgain('/crm-web/frontapi/member/favorite/product/delete', data)
export const favoriteStoreList = (
  data: Paging & { latitude?: number; longitude?: number; storeName?: string; channelCode?: string },
) => getList<FavoriteStore>('/crm-web/frontapi/member/favorite/store/list', data)
export const favoriteStoreAdd = (data: { entityId: Id }) =>
  postAgain('/crm-web/frontapi/member/favorite/store/add', data)
export const favoriteStoreDelete = (data: { entityIds: Id[] }) =>
  postAgain('/crm-web/frontapi/member/favorite/store/delete', data)
/** Pins it to the top. */
export const favoriteStoreSpecialAdd = (data: { entityId: Id }) =>
  postAgain('/crm-web/frontapi/member/favorite/store/special/add', data)
export const favoriteStoreSpecialDelete = (data: { entityIds: Id[] }) =>
  postAgain('/crm-web/frontapi/member/favorite/store/special/delete', data)
