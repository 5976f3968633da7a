import type { ServerReply } from '@/utils/request/min-request'
import type { salesChannels } from './codes/store'

/** The server writes ids now as numbers, now as text: compare them as text. */
export type Id = string | number

/** One of the codes that a table such as `orderStatus` names. Services may know more of them than the app. */
export type CodeOf<Table> = Table[keyof Table] | ((Table[keyof Table] extends string ? string : number) & {})

export interface Paging {
  page: number
  limit: number
}

/** The order service and the older member services count their pages under these names. */
export interface ItemPaging {
  currentPage: number
  itemsPerPage: number
}

export interface PagedReply<T> extends ServerReply<T[]> {
  total?: number
}

/** A place: where the phone is, or where the member shops. */
export interface PositionInfo {
  /** Only a saved delivery address has one. */
  id?: Id
  title?: string
  address?: string
  detailAddress?: string
  provinceCode?: Id
  provinceName?: string
  cityCode?: Id
  cityName?: string
  /** The area that prices and stock are asked for. */
  regionCode?: Id
  regionName?: string
  /** As on Chinese maps (GCJ-02), as are all points. */
  latitude?: number
  longitude?: number
}

/** Where the shopper looks for a place; kept in the cache as `city` until one is chosen. */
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
  /** 1: a mall of many stores, 2: the app is the shop of a single one. */
  domainMode: number
  /** Customer service can be reached by the chat. */
  sobotSwitch?: boolean
  /** Goods are shipped (B2C), delivered from nearby (O2O), or both (BCO). */
  platform?: 'B2C' | 'BCO' | 'O2O'
  /** A search can choose between these. */
  channelCodes?: CodeOf<typeof salesChannels>[]
  /** The order exists as soon as its submission has answered. */
  orderCreateSync?: boolean
  /** Whose pages are shown to shoppers who have told no place. */
  defaultLocation?: { cityCode: Id }
  /** Links to `gameDomain` get the member's token for the games. */
  h5Config?: { gameDomain?: string }
  liveConfig?: { sdkAppId: Id }
}

export interface Tag {
  tagName?: string
}

/** Yuan. */
export type Amount = number

/** What `encryptField` gave for the plain value. */
export type Encrypted = string

export interface Area {
  code: string
  name: string
}
