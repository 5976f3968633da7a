import { createChannel } from '@/kit/channel'

type Fields = Record<string, any>

/** Messages between pages and parts that don't know each other. `void`: nothing is handed over. */
export interface AppEvents {
  /** A store was chosen on the page opened for it, or a personal guide with that store. */
  selectStore: Fields
  selectGuide: Fields
  addCartSuccess: void
  /** The shopper shops in another place from now on. Their page may still be the same: a sheet over it has places, too. */
  placeChanged: void
  /** The member has deleted one of their own records, which other pages may still list. */
  deleted: { kind: 'address' | 'invoiceTitle' | 'bankCard' | 'order' | 'return' | 'post'; id: string | number }
  /** The member has changed an address or a pick-up person, which other pages may hold as it was. With all its fields. */
  addressChanged: Fields
  /** The member has a new gift card or picking card. */
  cardBound: void
  closePopover: void
  onIndexPageScroll: { scrollTop: number }
  /** The home page's scroll, for its header, which also reads the cache again when told to. */
  onIndexPlatIndexScroll: { scrollTop: number }
  platIndexInit: void
  onRecommendPageScroll: { scrollTop: number }
  /** The home page was left: its videos stop. */
  closeVideo: void
  /** Every page laid out by the retailer is fetched again. */
  reloadData: void
  /** Without a payload the tab bar shows again, an empty list hides it, any other replaces its items; `value` is chosen. */
  tabbarShow: { list: Fields[]; value?: number } | void
  /** An item of the store's own tab bar was tapped: 1 its home page, 2 its categories, 7 its goods. */
  tabSwitch: { name: string; index: number }
  /** The same of group buying's bar. */
  groupTab: { name: string; index: number }
  /** No urls close the preview. */
  previewShow: { urls: (string | Fields)[]; current?: number; close?: (index: number) => void }
  /** A number is registered already: the login page under the registration changes to this way of logging in. */
  loginType: number
  /** The member has proved who they are: what the check was opened with, and the ticket `identification`. */
  myDestorySuccess: Fields
  setMyBankCardsuccess: Fields
  /** The page that told of the changed number was left. Whether its member has a password. */
  setMyMobileBindSuccess: boolean | undefined
  /** A poster to draw and show; without one the poster closes. */
  shareShow: Fields | void
}

export const events = createChannel<AppEvents>()
