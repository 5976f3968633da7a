import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { postWithRetry } from '@/utils/sending'
import { getList } from './requests'
import type { seckillStatuses } from './codes/promotion'
import type { CodeOf, Id } from './types'

/** A time slot for flash sales. Each slot has its own products. */
export interface SeckillSlot {
  /**
   * Text on the tab of the time slot: "10:00", or "明日10:00" for the next day. The products of the slot are requested
   * with this text.
   */
  time: string
  status: CodeOf<typeof seckillStatuses>
  /** Start of the time slot, in ms. */
  dateTimeInMillis: number
  /** Current time of the server, in ms. */
  now: number
}

/**
 * Returns the time slots, earliest first. The page opens with the first one, so the service must leave out those that
 * are over.
 */
export const getSeckillTime = () => getList<SeckillSlot>('/hermes-web/frontapi/seckill/time/list', { activityPlatform })

export interface SeckillGoods {
  mpId: Id
  hermesId: Id
  /** Id of the time slot to which the product belongs. */
  scheduleId: Id
  mpName?: string
  mpMainPicture?: string
  status: CodeOf<typeof seckillStatuses>
  soldOut: number
  /** 1 if the member will be reminded of the sale. */
  notifyApplied?: number
  /** Number of members who will be reminded of the sale. */
  applyNotifyNum?: number
  /**
   * Number of pieces in this sale. If 0 or missing, the app requests price and stock from `pricestock/list`, with this
   * `hermesId`.
   */
  storeLimit?: number
  /** Number of pieces left. Used only if `storeLimit` is missing and `pricestock/list` returns no number. */
  stockNum?: number
  /** Number of pieces sold in this sale so far. */
  storeSold?: number
  hermesPrice: number
  productSalePrice: number
}

type Reminder = Pick<SeckillGoods, 'hermesId' | 'mpId' | 'scheduleId'>

export const getSeckillGoods = (data: { time: string; areaCode?: Id }) =>
  getList<SeckillGoods>('/hermes-web/frontapi/seckill/mp/list', { activityPlatform, ...data })
export const addSeckillReminder = (data: Reminder) =>
  postWithRetry('/hermes-web/frontapi/seckill/user/modify/add', { activityPlatform, ...data })
export const deleteSeckillReminder = (data: Reminder) =>
  postWithRetry('/hermes-web/frontapi/seckill/user/modify/delete', { activityPlatform, ...data })
