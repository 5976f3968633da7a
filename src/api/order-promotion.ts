import { sendOnce } from '@/utils/sending'
import { getRecord, postRecord } from './ask'

/** An order that friends help with, or that was shared for a reward. */
export interface OrderShare {
  totalHelping?: number
  shareImgUrl?: string
  headPicUrl?: string
  nickname?: string
  /** 1 for the one who shares. */
  isSelf: number
  /** 0 open, 1 done, 2 and 3 failed. */
  status: number
  tips?: string
}

type OrderCode = { orderCode: string }

/** Each friend can take part once, and who has finds it done. */
const isDone = async (share: Promise<{ data: OrderShare | null }>) => {
  const { data } = await share
  return data?.status === 1 && { data }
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
