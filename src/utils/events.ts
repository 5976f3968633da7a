import { createChannel } from '@/kit/channel'

type Fields = Record<string, any>

/** Messages between pages and parts that don't know each other. `void`: nothing is handed over. */
export interface AppEvents {
  /** An address, a pick-up person (`is_consignee`) or a position was chosen on a page opened for it. */
  selectAddress: Fields
  selectSelfExtract: Fields
  selfLifting: { id: string | number }
  selectMapAddress: Fields
  addCartSuccess: void
  closePopover: void
  onIndexPageScroll: { scrollTop: number }
  onCategoryPageScroll: { scrollTop: number }
  onCategoryReachBottom: void
  onRecommendPageScroll: { scrollTop: number }
  goodsRefresh: void
  /** Every page laid out by the retailer is fetched again. */
  reloadData: void
  /** Without a payload the tab bar shows again, an empty list hides it, any other replaces its items. */
  tabbarShow: { list: Fields[] } | void
  /** An item of the store's own tab bar was tapped: 1 its home page, 2 its categories, 7 its goods. */
  tabSwitch: { name: string; index: number }
  /** No urls close the preview. */
  previewShow: { urls: (string | Fields)[]; current?: number; close?: (index: number) => void }
  /** A poster to draw and show; without one the poster closes. */
  shareShow: Fields | void
}

export const events = createChannel<AppEvents>()
