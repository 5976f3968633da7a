import { withDefaults } from '@/utils/with-defaults'
import { guidActivityPlatform } from '@/utils/platform'
import { loadInTime, postWithRetry, sendOnce } from '@/utils/sending'
import { getList, getNumber, getRecord, getValue, postRecord } from './requests'
import { withResponseFromRow, findByNewRow } from './find-outcome'
import type { salesChannels } from './codes/store'
import type { CodeOf, Id, Paging } from './types'

/** Targets of a coupon's discount: the goods, or their delivery. */
export const couponTypes = { goods: 0, freight: 1 } as const
export const couponScopes = { platform: 1, store: 2 } as const
/**
 * Ways to receive a coupon. With `bySharing`, the member starts a request for help by `couponHelpInfo` and shares it
 * with friends. Once enough friends have helped, the service hands out the coupon.
 */
export const receiveTypes = { free: 0, forPoints: 1, bySharing: 2 } as const
export const receiveStatuses = { justReceived: 1, expiresSoon: 2 } as const
/** Whether a friend has accepted the coupon that the member gave them. */
export const couponGiftStatuses = { waiting: 1, taken: 2 } as const

/** Values of `subType` for coupons whose `faceValue` isn't an amount in yuan. */
export const couponSubTypes = {
  /** `faceValue` is what remains to be paid, in tenths of the price: 8.5 means 15 % off. */
  discount: [3502, 4602, 4702],
  /**
   * The amount is drawn at random when the member receives the coupon. Until then, `faceValue` is a range such as
   * "1~20".
   */
  random: [3503, 4603, 4703],
}

/**
 * Values of `subType` for coupons that apply to certain goods only. When the app searches for the goods of such a
 * coupon, it sends a `searchType` of 1.
 */
export const goodsCouponSubTypes = [3501, 3502, 3503, 4601, 4602, 4603]

/** States of a coupon on offer. A coupon without a state can be received. */
export const couponOfferStatuses = { notStarted: 2 } as const
export const couponUsageStatuses = { used: 2, expired: 3 } as const

export interface Coupon {
  /**
   * Id of the member's own coupon. A coupon on offer is identified by its `hermesId` instead. Exception: in blocks of
   * retailer-made pages, a coupon on offer may have an `id`, which the app then sends to receive the coupon.
   */
  id?: Id
  /** Id of the coupon on offer, the same for all members who have received it. */
  hermesId: Id
  title?: string
  couponType: CodeOf<typeof couponTypes>
  scope?: CodeOf<typeof couponScopes>
  /** Kind of the coupon's value: one of `couponSubTypes`. Any other number means that `faceValue` is in yuan. */
  subType: number
  faceValue: number | string
  /** Minimum order amount for which the coupon can be used, in yuan. 0 or missing means any amount. */
  useLimit?: number | null
  /**
   * Start of the time in which the coupon can be used. Coupons that the member hasn't received yet have this field,
   * too.
   */
  startTime?: string
  /** End of the time in which the coupon can be used. */
  endTime?: string
  receiveType?: CodeOf<typeof receiveTypes>
  /** Price of the coupon in points. */
  spentPoints?: number
  /**
   * 1 if the member has received this coupon and can still use it. Only coupons of a membership level or an equity card
   * stay at 1 after their use.
   */
  isReceive?: number
  /**
   * 1 if the member can receive the coupon now, even if they already have one. 0 if they can't. If missing, the member
   * can receive the coupon unless `isReceive` is set.
   */
  canReceive?: number
  receiveStatus?: CodeOf<typeof receiveStatuses>
  isSupportGive?: number | boolean
  /** The coupon's rules, which may contain HTML. If `descZh` is set, too, the app shows only `descZh`. */
  desc?: string
  descZh?: string
  channelNames?: string[] | string
  platformTypeNames?: string[] | string
  /** Sales channels in which the coupon can be used. Missing means everywhere, whatever `platformTypes` says. */
  channelCodes?: CodeOf<typeof salesChannels>[]
  /**
   * Platforms on which the coupon can be used. This app has the number 1. Missing means everywhere, whatever
   * `channelCodes` says.
   */
  platformTypes?: number[]
  /**
   * Limits that keep the member from using the coupon now, such as "渠道" (channel) or "平台" (platform). The app shows
   * them after "指定" (only for certain …). The service leaves them out if the coupon has expired.
   */
  unusableReasons?: string[]
  couponCode?: string
  /**
   * State of the coupon: one of `couponOfferStatuses` for a coupon on offer, one of `couponUsageStatuses` for a coupon
   * that the member has used, given away or let expire.
   */
  status?: number
  giveStatus?: CodeOf<typeof couponGiftStatuses>
}

export interface CouponHelp {
  id: Id
  /** Number of friends who have to help in all to unlock the coupon. */
  helpers: number
  /** Friends who have helped to unlock the coupon so far. */
  items?: { userHeaderImg?: string; userName?: string }[]
}

/** States of a member's request for help to unlock a coupon. Any other number means that the request has failed. */
export const couponHelpStatuses = { running: 1, succeeded: 2 } as const

export interface CouponHelpRecord extends Coupon {
  /** Id of the request for help, not of the coupon. */
  id: Id
  /** State of the request for help: one of `couponHelpStatuses`. */
  status: number
  /** Number of friends who still have to help to unlock the coupon. */
  leftNum: number
  /** Latest time at which friends can help to unlock the coupon. */
  expireTime?: string
}

interface MyCouponQuery extends Partial<Pick<Coupon, 'couponType' | 'receiveStatus' | 'scope'>> {
  /**
   * 1 finds the coupons that the member can use in this app now. 0 finds unused coupons that can't be used in this app
   * now, such as expired ones. `myCouponUseRecord` finds used and given ones.
   */
  canUse: number
  /** 0 finds only coupons without a minimum order amount. */
  useLimit?: number
}

/**
 * Returns the coupons that can be received now, including those that the member already holds. Blocks of retailer-made
 * pages also show coupons that can be received later.
 */
export const couponCentreList = (data: Paging & Pick<Coupon, 'receiveType'>) =>
  getList<Coupon>('/hermes-web/frontapi/couponcenter/coupon/list', {
    platformType: guidActivityPlatform,
    ...data,
  })
export const couponCentreDetail = (data: { hermesId: Id }) =>
  getRecord<Coupon>('/hermes-web/frontapi/couponcenter/coupon/get', data)

/**
 * Returns the friends who have helped to unlock a coupon. Without an `id`, this call starts a new request for help,
 * unless the member's last request for this coupon is still open.
 */
export const couponHelpInfo = (data: { hermesId: Id; id?: Id }) =>
  getRecord<CouponHelp>('/hermes-web/frontapi/couponhelp/info/get', data)
export const couponHelpList = (data: Paging) =>
  getList<CouponHelpRecord>('/hermes-web/frontapi/couponhelp/record/list', data)
/** Returns the number of the member's requests for help that are still open. */
export const couponHelpListCount = () => getNumber('/hermes-web/frontapi/couponhelp/record/count/get', {})
/** Checks whether the member may ask friends for help to unlock this coupon now. If not, the service refuses. */
export const shareCheck = (data: { hermesId: Id }) => getValue('/hermes-web/frontapi/couponhelp/share/check/get', data)

export const myCouponCount = (data: Partial<MyCouponQuery>) =>
  getRecord<{ productNum: number; freightNum: number }>('/hermes-web/frontapi/mycoupon/count/get', {
    platformType: guidActivityPlatform,
    ...data,
  }).then(withDefaults({ productNum: 0, freightNum: 0 }))
export const myCouponList = (data: MyCouponQuery & Paging) =>
  getList<Coupon>('/hermes-web/frontapi/mycoupon/coupon/list', { platformType: guidActivityPlatform, ...data })
export const myCouponDetail = (data: { id: Id }) => getRecord<Coupon>('/hermes-web/frontapi/mycoupon/coupon/get', data)
/** Returns the coupons with this status. `used` includes coupons that were given to a friend, accepted or not. */
export const myCouponUseRecord = (data: Paging & { status: CodeOf<typeof couponUsageStatuses> }) =>
  getList<Coupon>('/hermes-web/frontapi/mycoupon/userecord/list', data)
/** Takes back a coupon that the member gave to a friend. */
export const myCouponGiveCancel = (data: { id: Id }) =>
  postWithRetry('/hermes-web/frontapi/mycoupon/give/cancel/update', data)

/**
 * Receives a coupon. Returns its amount, which may be drawn at random. `data.id` is the coupon's `hermesId`, or in a
 * block of a retailer-made page the `id` of the coupon on offer. The service may use either of the two as the
 * `hermesId` of the member's new coupon.
 */
export const receiveCoupon = (data: { id: Id }, hermesId: Id = data.id) =>
  sendOnce({
    name: `coupon ${data.id}`,
    resultPage: 'MyCoupon',
    send: () =>
      postRecord<Pick<Coupon, 'faceValue' | 'isReceive' | 'canReceive'>>(
        '/hermes-web/frontapi/common/user/coupon/receive',
        { activityPlatform: guidActivityPlatform, ...data },
      ).then(withDefaults({})),
    ...withResponseFromRow(
      findByNewRow(async () => {
        // Searches the usable coupons (1) and the unusable ones (0), since the received coupon may not be valid yet, or
        // only in another of the shop's apps.
        const lists = await Promise.all([1, 0].map((canUse) => myCouponList({ canUse, page: 1, limit: 100 })))
        const ids = [data.id, hermesId].map(String)
        return lists.flatMap((list) => list.data).filter((coupon) => ids.includes(String(coupon.hermesId)))
      }),
      async ({ faceValue }) => {
        const offer = (await loadInTime(() => couponCentreDetail({ hermesId })))?.data
        const { isReceive, canReceive } = offer ?? ({} as Partial<Coupon>)
        return { data: { faceValue, isReceive, canReceive } }
      },
    ),
  })
