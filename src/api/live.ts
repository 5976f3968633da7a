import { postAgain } from '@/utils/sending'
import { getList } from './ask'
import type { liveStatuses } from './codes/live'
import type { CodeOf, Id, Paging } from './types'

interface LiveQuery extends Paging {
  /** Search text: a part of the broadcast's title, or of the name of its host or store. */
  name?: string
}

/** A live broadcast that is running or has ended. */
export interface LiveRoom {
  id: Id
  status: CodeOf<typeof liveStatuses>
  title: string
  coverImg?: string
  /** Picture of the host. */
  headerImg?: string
  /** Number of people who are watching the broadcast, or have watched it, without the host. */
  watchNum?: number
}

export interface LivePreview {
  id: Id
  title: string
  expectStartTime: string
  coverImg?: string
  /** Picture of the host. */
  headerImg?: string
  storeName?: string
  /** 1: the member has asked to be reminded of the broadcast. */
  subscribe: number
  /** Number of people who have asked for a reminder, including the member. */
  subscribeNum?: number
}

/**
 * Returns those of the products that are sold in a live room now. Each `mpId` in the response must be one of the
 * requested ids.
 */
export const productLivingList = (data: { mpIds: Id[] }) =>
  getList<{ mpId: Id; liveId: Id }>('/live-web/frontapi/common/product/living/list', data)
/** Returns the live broadcasts that are running or have ended. */
export const getLiveSquare = (data: LiveQuery) => getList<LiveRoom>('/live-web/frontapi/livearea/square/list', data)
/** Returns the running and ended live broadcasts of hosts whom the member follows. */
export const getLiveFollow = (data: LiveQuery) => getList<LiveRoom>('/live-web/frontapi/livearea/follow/list', data)
/** Returns the live broadcasts that are announced. */
export const getLivePredict = (data: LiveQuery) =>
  getList<LivePreview>('/live-web/frontapi/livearea/predict/list', data)
/**
 * Requests a reminder of a store's next live broadcast, which a product page announces. The service sends the reminder
 * by itself, as many minutes ahead as `subscribleLiveAddTip` returns.
 */
export const subscribleLiveAdd = (data: { liveId: Id }) => postAgain('/live-web/frontapi/common/subscribe/add', data)
/** Cancels the reminder of a store's next live broadcast, which a product page announces. */
export const subscribleLiveDelete = (data: { liveId: Id }) =>
  postAgain('/live-web/frontapi/common/subscribe/delete', data)
/**
 * Requests or cancels a reminder of a broadcast from `getLivePredict`. `refId` is the broadcast's id. `subscribe` says
 * whether the member wants the reminder.
 */
export const subScribeAdd = (data: { refId: Id; subscribe: boolean }) =>
  postAgain('/live-web/frontapi/livearea/subscribe/update', data)
