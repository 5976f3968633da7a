import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { encryptFields } from '@/utils/encrypt-field'
import { orNone } from '@/utils/or-none'
import { minRequest } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { sendOnce, sendProven } from '@/utils/sending'
import { getList, getRecord } from './ask'
import type { Id, Paging } from './types'

export interface DiscountCode {
  id: Id
  referralCode: string
  /** 1 rebate, 2 share. */
  type: number
  /** 4202 a discount rate, else an amount off. */
  hermesSubType: number
  discount?: number
  reductionAmount?: number
  /** The order amount from which it applies. */
  fullAmount?: number
  /** The most that a rate takes off. */
  reductionLimit?: number
  startTime?: string
  endTime?: string
  descZh?: string
  channelNames?: string[] | string
  platformTypeNames?: string[] | string
  /** The rebate's note. */
  tips?: string
  /** 1 newly received, 2 about to expire. */
  receiveStatus?: number
}

interface DiscountCodeQuery extends Paging {
  /** 1 usable, 0 not. */
  status: number
  type?: number
}

interface SharedCodeClaim {
  shareCode: string
  captchas: string
  mobile: string
}

/** The member's discount codes. */
export const referralCodeList = (data: DiscountCodeQuery) =>
  getList<DiscountCode>('/hermes-web/frontapi/mydiscountcode/code/list', data)
export const referralCount = (data: DiscountCodeQuery) =>
  getRecord<{ total: number; rebateNum: number; shareNum: number }>(
    '/hermes-web/frontapi/mydiscountcode/code/count/get',
    data,
    quietly,
  ).then(orNone({ total: 0, rebateNum: 0, shareNum: 0 }))
/** Takes a discount code that was typed in. */
export const bindAdd = (data: { referralCode: string }) =>
  sendOnce({
    name: 'discountCode',
    place: 'MyDiscountCode',
    content: data.referralCode,
    send: () => minRequest.post('/hermes-web/frontapi/mydiscountcode/bind/add', { activityPlatform, ...data }),
    async find() {
      const { data: own } = await referralCodeList({ status: 1, page: 1, limit: 100 })
      const isMeant = (code: string) => String(code).toUpperCase() === data.referralCode.trim().toUpperCase()
      return own.some(({ referralCode }) => isMeant(referralCode))
    },
  })
/** Takes a discount code that was shared. The number is sent encrypted. */
export const shareBindAdd = (data: SharedCodeClaim) =>
  sendProven({
    name: 'shared code',
    proof: data,
    send: async () =>
      minRequest.post(
        '/hermes-web/frontapi/mydiscountcode/share/bind/add',
        await encryptFields({ activityPlatform, ...data }, 'mobile'),
      ),
    spent: '优惠码可能已经领取，请登录后到“我的优惠码”查看',
  })
