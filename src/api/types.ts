import type { ServerReply } from '@/utils/request/min-request'
import type { salesChannels } from './codes/store'

/**
 * Id of a record. Services send the same id sometimes as a number and sometimes as text, so ids must be compared as
 * text.
 */
export type Id = string | number

/** A code from a table such as `orderStatus`. Services may also send codes that the table doesn't contain. */
export type CodeOf<Table> = Table[keyof Table] | ((Table[keyof Table] extends string ? string : number) & {})

export interface Paging {
  page: number
  limit: number
}

/** Page number and page size, as some services call them. */
export interface ItemPaging {
  currentPage: number
  itemsPerPage: number
}

export interface PagedResponse<T> extends ServerReply<T[]> {
  total?: number
}

/** A place: the position of the phone, or the place for which the member shops. */
export interface PositionInfo {
  /** Id of the delivery address. Missing for all places that aren't saved addresses. */
  id?: Id
  title?: string
  address?: string
  detailAddress?: string
  provinceCode?: Id
  provinceName?: string
  cityCode?: Id
  cityName?: string
  /**
   * Code of the district, or of the city if it has no districts. Prices and stock are requested for this region, as
   * `areaCode`. Calls that load a cart or add goods to a cart send it as `regionCode`.
   */
  regionCode?: Id
  regionName?: string
  /** Latitude in the coordinates of Chinese maps (GCJ-02), which the whole app uses. */
  latitude?: number
  /** Longitude in the coordinates of Chinese maps (GCJ-02), which the whole app uses. */
  longitude?: number
}

/** City in which the shopper looks for a place, a pickup station or a personal shop assistant. */
export interface ChosenCity {
  cityName?: string
  cityCode?: Id
  lat?: number
  lon?: number
}

export interface StoreInfo {
  storeId: Id
  storeName: string
  channelCode: CodeOf<typeof salesChannels>
  logoUrl?: string
  address?: string
}

export interface AppInfo {
  /**
   * 1 if the app shows the whole mall with its many stores. 2 if the app shows a single store at a time, which the
   * shopper can change.
   */
  domainMode: number
  /** Whether customer service has a chat. */
  sobotSwitch?: boolean
  /** Ways of delivery: `B2C` for parcels, `O2O` for delivery from a store nearby, `BCO` for both. */
  platform?: 'B2C' | 'BCO' | 'O2O'
  /**
   * Sales channels of this app. Searches and the list of followed stores have a tab for each of them. Coupons for other
   * channels can't be used.
   */
  channelCodes?: CodeOf<typeof salesChannels>[]
  /** Whether an order exists as soon as the response to its submission has arrived. */
  orderCreateSync?: boolean
  /** City whose version of the page "我的" is shown as long as the app doesn't know the shopper's place. */
  defaultLocation?: { cityCode: Id }
  /** Domain of the games. Links to `gameDomain` get the member's token. */
  h5Config?: { gameDomain?: string }
  liveConfig?: { sdkAppId: Id }
}

export interface Tag {
  tagName?: string
}

/** Amount in yuan. */
export type Amount = number

/** Text that `encryptField` has encrypted. */
export type Encrypted = string

export interface Area {
  code: string
  name: string
}
