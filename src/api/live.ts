import { postAgain } from '@/utils/sending'
import { getList } from './ask'
import type { liveStatuses } from './codes/live'
import type { CodeOf, Id, Paging } from './types'

interface LiveQuery extends Paging {
  /** Part of the live's title, or of its host's or store's name. */
  name?: string
}

/** A live that runs or has ended. */
export interface LiveRoom {
  id: Id
  status: CodeOf<typeof liveStatuses>
  title: string
  coverImg?: string
  /** The host's picture. */
  headerImg?: string
  /** How many watch it, or have watched it, without the host. */
  watchNum?: number
}

export interface LivePreview {
  id: Id
  title: string
  expectStartTime: string
  coverImg?: string
  /** The host's picture. */
  headerImg?: string
  storeName?: string
  /** The member has asked for a reminder. */
  subscribe: number
  /** How many have, with the member. */
  subscribeNum?: number
}

/** Which of the products are being sold in a live room now, by the ids that were asked for. */
export const productLivingList = (data: { mpIds: Id[] }) =>
  getList<{ mpId: Id; liveId: Id }>('/live-web/frontapi/common/product/living/list', data)
/** What runs and what has ended. */
export const getLiveSquare = (data: LiveQuery) => getList<LiveRoom>('/live-web/frontapi/livearea/square/list', data)
/** Those of them whose hosts the member follows. */
export const getLiveFollow = (data: LiveQuery) => getList<LiveRoom>('/live-web/frontapi/livearea/follow/list', data)
/** The rooms that are announced. */
export const getLivePredict = (data: LiveQuery) =>
  getList<LivePreview>('/live-web/frontapi/livearea/predict/list', data)
/**
 * Both ask to be reminded of what a store's products announce, or no longer. The service sends the reminder by itself, as
 * long before as `subscribleLiveAddTip` answers.
 */
export const subscribleLiveAdd = (data: { liveId: Id }) => postAgain('/live-web/frontapi/common/subscribe/add', data)
export const subscribleLiveDelete = (data: { liveId: Id }) =>
  postAgain('/live-web/frontapi/common/subscribe/delete', data)
/** The same for a preview of the square, whose id is the `refId`. `subscribe`: whether the member wants to be reminded. */
export const subScribeAdd = (data: { refId: Id; subscribe: boolean }) =>
  postAgain('/live-web/frontapi/livearea/subscribe/update', data)
