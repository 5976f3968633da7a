import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { encryptFields } from '@/utils/encrypt-field'
import { orNone } from '@/utils/or-none'
import { minRequest } from '@/utils/request/min-request'
import { sendOnce, sendProven } from '@/utils/sending'
import { getList, getRecord } from './ask'
import type { receiveStatuses } from './coupon'
import type { discountCodeSubTypes, discountCodeTypes } from './codes/card'
import type { Amount, CodeOf, Id, Paging } from './types'

export interface DiscountCode {
  id: Id
  referralCode: string
  type: CodeOf<typeof discountCodeTypes>
  hermesSubType: CodeOf<typeof discountCodeSubTypes>
  /** Of a rate, what is left to pay, in tenths: 8.5 takes 15 % off. */
  discount?: number
  /** Of any other code. */
  reductionAmount?: Amount
  /** The order amount from which it applies. */
  fullAmount?: Amount
  /** The most that a rate takes off. */
  reductionLimit?: Amount
  startTime?: string
  endTime?: string
  descZh?: string
  channelNames?: string[] | string
  platformTypeNames?: string[] | string
  /** The rebate's note. */
  tips?: string
  receiveStatus?: CodeOf<typeof receiveStatuses>
}

interface DiscountCodeQuery extends Paging {
  /** 1: what can be used, 0: the others. */
  status: number
  type?: DiscountCode['type']
}

interface SharedCodeClaim {
  /** The link's. */
  shareCode: string
  /** What was sent to this number by SMS. */
  captchas: string
  mobile: string
}

/** The member's discount codes, of which an order can use one. */
export const referralCodeList = (data: DiscountCodeQuery) =>
  getList<DiscountCode>('/hermes-web/frontapi/mydiscountcode/code/list', data)
/** How many of this `status` there are in all, and of each type, whatever `type` and page are asked for. */
export const referralCount = (data: DiscountCodeQuery) =>
  getRecord<{ total: number; rebateNum: number; shareNum: number }>(
    '/hermes-web/frontapi/mydiscountcode/code/count/get',
    data,
  ).then(orNone({ total: 0, rebateNum: 0, shareNum: 0 }))
/** Adds a discount code that was typed in, in capitals or not. */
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
/** Takes a discount code that was shared. The number, sent encrypted, becomes a member's if it is nobody's yet. */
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
