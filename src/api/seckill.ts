import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { postAgain } from '@/utils/sending'
import { getList } from './ask'
import type { Id } from './types'

export interface SeckillSlot {
  time: string
  /** 1 running, 2 to come; 0 isn't shown. */
  status: number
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
  /** 0 and 1 on sale, 2 to come. */
  status: number
  soldOut: number
  /** The member will be reminded, and how many will. */
  notifyApplied?: number
  applyNotifyNum?: number
  storeLimit?: number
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
