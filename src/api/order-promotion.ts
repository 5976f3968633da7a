import { sendOnce } from '@/utils/sending'
import { getRecord, postRecord } from './requests'
import { orderShareStatuses } from './codes/promotion'
import type { CodeOf } from './types'

/**
 * An order that its buyer has shared with friends. Friends either help the buyer to get a gift, or get a reward
 * themselves.
 */
export interface OrderShare {
  /** Number of friends whose help is needed in all. */
  totalHelping?: number
  shareImgUrl?: string
  /** Picture of the buyer who has shared the order. */
  headPicUrl?: string
  /** Nickname of the buyer who has shared the order. */
  nickname?: string
  /** 1 if the shopper is the buyer who has shared the order. */
  isSelf: number
  status: CodeOf<typeof orderShareStatuses>
  /** Text that the page shows to a friend. */
  tips?: string
}

/**
 * Code with which an order is shared, from the order's `hermesList`. This is the order's own code, or a code that
 * stands for the order in shared links.
 */
type OrderCode = { orderCode: string }

/** Returns the shared order if the member has already taken part. Each friend can take part only once. */
const sharedOrderIfDone = async (share: Promise<{ data: OrderShare | null }>) => {
  const { data } = await share
  return data?.status === orderShareStatuses.done && { data }
}

/** Returns a shared order for which friends help the buyer to get a gift. */
export const orderHelpingShare = (data: OrderCode) =>
  getRecord<OrderShare>('/hermes-web/frontapi/orderhelping/share/get', data)
/** Helps the buyer of a shared order to get a gift. */
export const orderHelpingRecord = (data: OrderCode) =>
  sendOnce({
    name: `orderHelping ${data.orderCode}`,
    send: () => postRecord<{ tips?: string }>('/hermes-web/frontapi/orderhelping/record/add', data),
    find: () => sharedOrderIfDone(orderHelpingShare(data)),
  })
/** Returns an order that its buyer has shared so that friends can claim a gift. */
export const orderSuccess = (data: OrderCode) =>
  getRecord<OrderShare>('/hermes-web/frontapi/ordershare/share/get', data)
/** Takes part in a shared order for which friends get a reward. */
export const orderSuccessAdd = (data: OrderCode) =>
  sendOnce({
    name: `orderShare ${data.orderCode}`,
    send: () => postRecord<{ tips?: string }>('/hermes-web/frontapi/ordershare/record/add', data),
    find: () => sharedOrderIfDone(orderSuccess(data)),
  })
