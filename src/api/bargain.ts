import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { minRequest } from '@/utils/request/min-request'
import type { CombineChoice, IngredientChoice } from './checkout'
import type { Id, PagedReply, Paging, PositionInfo } from './types'

export interface BargainStart {
  hermesId: Id
  /** The chosen SKU, else the product. */
  mpId: Id
  userAddress: PositionInfo
  children?: CombineChoice[]
  ingredientList?: IngredientChoice[]
  areaCode?: Id
}

/** How many bargains for the product reached the lowest price. */
export const getBargainNumSuccess = (data: { mpId: Id }) =>
  minRequest.get<number>('/hermes-web/frontapi/bargain/order/success', data)
/** Answers the id of the bargain. */
export const getAddBargainOrder = (data: BargainStart) =>
  minRequest.post<Id>('/hermes-web/frontapi/bargain/order/add', data)

/** What one friend has taken off. */
export interface BargainHelpRecord {
  nickname: string
  headPicUrl?: string
  tip?: string
  bargainPrice: number
}

interface BargainContents {
  ingredientList?: IngredientChoice[]
  children?: CombineChoice[]
}

export interface BargainOrder extends BargainContents {
  id: Id
  hermesId: Id
  mpId: Id
  mpName: string
  mpUrl: string
  basePrice: number
  targetPrice: number
  /** Taken off so far, and what is still to go. */
  bargainPrice: number
  needPrice: number
  bargainEndTime: string
  currentDate: string
  /** 1 running, 2 too late, 3 the lowest price is reached. */
  status: number
  /** The owner alone gets it, as the address. */
  orderCode?: string
  userAddressId?: Id
  userNickname: string
  userHeadPicUrl?: string
  shareImgUrl?: string
  shareDesc?: string
  bargainHistory?: BargainHelpRecord[]
  total: number
}

/** One of the member's own. */
export interface BargainSummary extends BargainContents {
  id: Id
  mpId: Id
  hermesId: Id
  mpName: string
  mpMainPicture: string
  bargainedPrice: number
  endTime?: string
  orderCode?: string
  userAddressId?: Id
}

export interface BargainProduct {
  mpId: Id
  hermesId: Id
  mpName: string
  mpMainPicture: string
  storeSold: number
}

export const getBargainMpList = () =>
  minRequest.get<BargainProduct[]>('/hermes-web/frontapi/bargain/mp/list', { activityPlatform })
export const getBargainUserList = (data: Paging & { status: number | string }): Promise<PagedReply<BargainSummary>> =>
  minRequest.get('/hermes-web/frontapi/bargain/user/get', data)
/** The bargain with a page of what friends have cut. */
export const getBargainOrder = (data: Paging & { bargainOrderId: Id }) =>
  minRequest.get<BargainOrder>('/hermes-web/frontapi/bargain/order/info', data)
/** Cuts for a friend and answers how much. */
export const addBargainCut = (data: { bargainOrderId: Id }) =>
  minRequest.post<number>('/hermes-web/frontapi/bargain/order/record/add', data)
