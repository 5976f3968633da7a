import { sendOnce } from '@/utils/sending'
import { getRecord, postRecord } from './ask'
import { orderShareStatuses } from './codes/promotion'
import type { CodeOf } from './types'

/** An order that friends help with, or that was shared for a reward. */
export interface OrderShare {
  /** How many friends it takes in all. */
  totalHelping?: number
  shareImgUrl?: string
  /** Of the one who shares. */
  headPicUrl?: string
  nickname?: string
  /** 1 for the one who shares. */
  isSelf: number
  status: CodeOf<typeof orderShareStatuses>
  /** What the page says to a friend. */
  tips?: string
}

/** The order's code, or another that stands for it in a shared link. */
type OrderCode = { orderCode: string }

/** Each friend can take part once, and who has finds it done. */
const isDone = async (share: Promise<{ data: OrderShare | null }>) => {
  const { data } = await share
  return data?.status === orderShareStatuses.done && { data }
}

/** An order that friends help with. */
export const orderHelpingShare = (data: OrderCode) =>
  getRecord<OrderShare>('/hermes-web/frontapi/orderhelping/share/get', data)
/** Helps with it. */
export const orderHelpingRecord = (data: OrderCode) =>
  sendOnce({
    name: `orderHelping ${data.orderCode}`,
    send: () => postRecord<{ tips?: string }>('/hermes-web/frontapi/orderhelping/record/add', data),
    find: () => isDone(orderHelpingShare(data)),
  })
/** An order that was shared for a reward. */
export const orderSuccess = (data: OrderCode) =>
  getRecord<OrderShare>('/hermes-web/frontapi/ordershare/share/get', data)
/** Takes part in it. */
export const orderSuccessAdd = (data: OrderCode) =>
  sendOnce({
    name: `orderShare ${data.orderCode}`,
    send: () => postRecord<{ tips?: string }>('/hermes-web/frontapi/ordershare/record/add', data),
    find: () => isDone(orderSuccess(data)),
  })
