import { minRequest } from '@/utils/request/min-request'

export interface SeckillSlot {
  time: string
  /** 1 running, 2 to come; 0 isn't shown. */
  status: number
  /** The slot's start and the server's clock, both in ms. */
  dateTimeInMillis: number
  now: number
}

export const getSeckillTime = (data: { activityPlatform: number }) =>
  minRequest.get<SeckillSlot[]>('/hermes-web/frontapi/seckill/time/list', data)
