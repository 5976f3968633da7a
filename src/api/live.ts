import { postWithRetry } from '@/utils/sending'
import { getList } from './requests'
import type { liveStatuses } from './codes/live'
import type { CodeOf, Id, Paging } from './types'

interface LiveQuery extends Paging {
  /** Search text: a part of the stream's title, or of the name of its host or store. */
  name?: string
}

/** A live stream that is on air or has ended. */
export interface LiveRoom {
  id: Id
  status: CodeOf<typeof liveStatuses>
  title: string
  coverImg?: string
  /** Picture of the host. */
  headerImg?: string
  /** Number of people who are watching the stream, or have watched it, without the host. */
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
  /** 1 if the member has asked to be reminded of the stream. */
  subscribe: number
  /** Number of people who have asked for a reminder, including the member. */
  subscribeNum?: number
}

/**
 * Returns the products among `mpIds` that are sold in a live room now, with the ids of the rooms. Each `mpId` in the
 * response must be one of those that were sent.
 */
export const productLivingList = (data: { mpIds: Id[] }) =>
  getList<{ mpId: Id; liveId: Id }>('/live-web/frontapi/common/product/living/list', data)
/** Returns the live streams that are on air or have ended. */
export const getLiveSquare = (data: LiveQuery) => getList<LiveRoom>('/live-web/frontapi/livearea/square/list', data)
/** Returns the live streams, on air or ended, of hosts whom the member follows. */
export const getLiveFollow = (data: LiveQuery) => getList<LiveRoom>('/live-web/frontapi/livearea/follow/list', data)
/** Returns the live streams that are announced. */
export const getLivePredict = (data: LiveQuery) =>
  getList<LivePreview>('/live-web/frontapi/livearea/predict/list', data)
/**
 * Requests a reminder of a store's next live stream, which a product page announces. The service sends the reminder by
 * itself, as many minutes ahead as `subscribleLiveAddTip` returns.
 */
export const subscribleLiveAdd = (data: { liveId: Id }) =>
  postWithRetry('/live-web/frontapi/common/subscribe/add', data)
/** Cancels the reminder of a store's next live stream, which a product page announces. */
export const subscribleLiveDelete = (data: { liveId: Id }) =>
  postWithRetry('/live-web/frontapi/common/subscribe/delete', data)
/**
 * Requests or cancels a reminder of a stream from `getLivePredict`. `refId` is the stream's id. `subscribe` says
 * whether the member wants the reminder.
 */
export const subScribeAdd = (data: { refId: Id; subscribe: boolean }) =>
  postWithRetry('/live-web/frontapi/livearea/subscribe/update', data)
