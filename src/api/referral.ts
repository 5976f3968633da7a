import { guidActivityPlatform as activityPlatform } from '@/utils/platform'
import { encryptFields } from '@/utils/encrypt-field'
import { withDefaults } from '@/utils/with-defaults'
import { minRequest } from '@/utils/request/min-request'
import { sendOnce, sendProven } from '@/utils/sending'
import { getList, getRecord } from './requests'
import type { receiveStatuses } from './coupon'
import type { discountCodeSubTypes, discountCodeTypes } from './codes/card'
import type { Amount, CodeOf, Id, Paging } from './types'

export interface DiscountCode {
  id: Id
  referralCode: string
  type: CodeOf<typeof discountCodeTypes>
  hermesSubType: CodeOf<typeof discountCodeSubTypes>
  /** Part of the price that remains to be paid, in tenths: 8.5 means 15 % off. Only for codes of subtype `rate`. */
  discount?: number
  /** Amount that the code takes off. Only for codes of any subtype but `rate`. */
  reductionAmount?: Amount
  /** Minimum order amount for which the code can be used. */
  fullAmount?: Amount
  /** Largest amount that a code of subtype `rate` takes off. */
  reductionLimit?: Amount
  startTime?: string
  endTime?: string
  descZh?: string
  channelNames?: string[] | string
  platformTypeNames?: string[] | string
  /** Note about the rebate. */
  tips?: string
  receiveStatus?: CodeOf<typeof receiveStatuses>
}

interface DiscountCodeQuery extends Paging {
  /** 1 finds codes that can be used, 0 finds all other codes. */
  status: number
  type?: DiscountCode['type']
}

interface SharedCodeClaim {
  /** Share code in the link that the shopper has opened. */
  shareCode: string
  /** Verification code that was sent to `mobile` by SMS. */
  captchas: string
  mobile: string
}

/** Returns the member's discount codes. An order can use only one of them. */
export const referralCodeList = (data: DiscountCodeQuery) =>
  getList<DiscountCode>('/hermes-web/frontapi/mydiscountcode/code/list', data)
/**
 * Returns the number of discount codes with this `status`, in all and for each type. The service must ignore `type` and
 * the page.
 */
export const referralCount = (data: DiscountCodeQuery) =>
  getRecord<{ total: number; rebateNum: number; shareNum: number }>(
    '/hermes-web/frontapi/mydiscountcode/code/count/get',
    data,
  ).then(withDefaults({ total: 0, rebateNum: 0, shareNum: 0 }))
/** Adds a discount code that the member has typed in. Upper and lower case don't matter. */
export const bindAdd = (data: { referralCode: string }) =>
  sendOnce({
    name: `discountCode ${data.referralCode}`,
    resultPage: 'MyDiscountCode',
    send: () => minRequest.post('/hermes-web/frontapi/mydiscountcode/bind/add', { activityPlatform, ...data }),
    async find() {
      const { data: ownCodes } = await referralCodeList({ status: 1, page: 1, limit: 100 })
      const matchesCode = (code: string) => String(code).toUpperCase() === data.referralCode.trim().toUpperCase()
      return ownCodes.some(({ referralCode }) => matchesCode(referralCode))
    },
  })
/**
 * Accepts a discount code that a friend has shared. The mobile number is sent encrypted. If no member has this number,
 * the service creates a new member.
 */
export const shareBindAdd = (data: SharedCodeClaim) =>
  sendProven({
    name: 'shared code',
    proof: data,
    send: async (options) =>
      minRequest.post(
        '/hermes-web/frontapi/mydiscountcode/share/bind/add',
        await encryptFields({ activityPlatform, ...data }, 'mobile'),
        options,
      ),
    unknownOutcomeMessage: '优惠码可能已经领取，请登录后到“我的优惠码”查看',
  })
