import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { postAgain } from '@/utils/sending'
import { getList } from './ask'
import type { seckillStatuses } from './codes/promotion'
import type { CodeOf, Id } from './types'

export interface SeckillSlot {
  /** What its tab says, and what its goods are asked for by: "10:00", of the next day "明日10:00". */
  time: string
  status: CodeOf<typeof seckillStatuses>
  /** The slot's start and the server's clock, both in ms. */
  dateTimeInMillis: number
  now: number
}

export const getSeckillTime = () => getList<SeckillSlot>('/hermes-web/frontapi/seckill/time/list', { activityPlatform })

export interface SeckillGoods {
  mpId: Id
  hermesId: Id
  /** The slot that it belongs to. */
  scheduleId: Id
  mpName?: string
  mpMainPicture?: string
  status: CodeOf<typeof seckillStatuses>
  soldOut: number
  /** The member will be reminded, and how many will. */
  notifyApplied?: number
  applyNotifyNum?: number
  /** Pieces that the sale has in all. Without any, `pricestock/list` tells price and stock for its `hermesId`. */
  storeLimit?: number
  /** Pieces left, and sold in the sale so far. */
  stockNum?: number
  storeSold?: number
  hermesPrice: number
  productSalePrice: number
}

type Reminder = Pick<SeckillGoods, 'hermesId' | 'mpId' | 'scheduleId'>

export const getSeckillGoods = (data: { time: string; areaCode?: Id }) =>
  getList<SeckillGoods>('/hermes-web/frontapi/seckill/mp/list', { activityPlatform, ...data })
export const addSeckillReminder = (data: Reminder) =>
  postAgain('/hermes-web/frontapi/seckill/user/modify/add', { activityPlatform, ...data })
export const deleteSeckillReminder = (data: Reminder) =>
  postAgain('/hermes-web/frontapi/seckill/user/modify/delete', { activityPlatform, ...data })
