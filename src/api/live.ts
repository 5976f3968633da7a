import { quietly } from '@/utils/request/quietly'
import { postAgain } from '@/utils/sending'
import { getList } from './ask'
import type { Id, Paging } from './types'

interface LiveQuery extends Paging {
  name?: string
}

export interface LiveRoom {
  id: Id
  /** 2 running, 3 ended. */
  status: number
  coverImg?: string
  headerImg?: string
  title?: string
  watchNum?: number
}

export interface LivePreview {
  id: Id
  coverImg?: string
  expectStartTime?: string
  title?: string
  headerImg?: string
  storeName?: string
  /** 1: the member has asked for a reminder. */
  subscribe: number
  subscribeNum?: number
}

/** Which of the products are being sold in a live room now. */
export const productLivingList = (data: { mpIds: Id[] }) =>
  getList<{ mpId: Id; liveId: Id }>('/live-web/frontapi/common/product/living/list', data, quietly)
export const getLiveSquare = (data: LiveQuery) => getList<LiveRoom>('/live-web/frontapi/livearea/square/list', data)
/** The rooms of those whom the member follows. */
export const getLiveFollow = (data: LiveQuery) => getList<LiveRoom>('/live-web/frontapi/livearea/follow/list', data)
/** The rooms that are announced. */
export const getLivePredict = (data: LiveQuery) =>
  getList<LivePreview>('/live-web/frontapi/livearea/predict/list', data)
/** Both ask to be reminded of what a store's products announce, or no longer. */
export const subscribleLiveAdd = (data: { liveId: Id }) => postAgain('/live-web/frontapi/common/subscribe/add', data)
export const subscribleLiveDelete = (data: { liveId: Id }) =>
  postAgain('/live-web/frontapi/common/subscribe/delete', data)
/** The same for a preview of the square. */
export const subScribeAdd = (data: { refId: Id; subscribe: boolean }) =>
  postAgain('/live-web/frontapi/livearea/subscribe/update', data)
