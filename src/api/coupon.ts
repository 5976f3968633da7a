import { orNone } from '@/utils/or-none'
import { guidActivityPlatform } from '@/utils/platform'
import { askInTime, postAgain, sendOnce } from '@/utils/sending'
import { getList, getNumber, getRecord, getValue, postRecord } from './ask'
import { answeredAs, byNewRow } from './has-arrived'
import type { salesChannels } from './codes/store'
import type { CodeOf, Id, Paging } from './types'

/** What it takes money off. */
export const couponTypes = { goods: 0, freight: 1 } as const
export const couponScopes = { platform: 1, store: 2 } as const
/** How it is obtained. By sharing: `couponhelp/info/get` begins the help, and the service gives the coupon at its end. */
export const receiveTypes = { free: 0, forPoints: 1, bySharing: 2 } as const
export const receiveStatuses = { justReceived: 1, expiresSoon: 2 } as const
/** Given to a friend who has yet to take it, or who has it. */
export const giveStatuses = { waiting: 1, taken: 2 } as const

/** The kinds whose `faceValue` isn't an amount in yuan. */
export const couponSubTypes = {
  /** What is left to pay, in tenths: 8.5 takes 15 % off. */
  discount: [3502, 4602, 4702],
  /** Drawn by luck when it is received: "1~20" on offer, then the amount. */
  random: [3503, 4603, 4703],
}

/** Of coupons that are good for certain goods: a search finds these. */
export const goodsCouponSubTypes = [3501, 3502, 3503, 4601, 4602, 4603]

/** A coupon that hasn't any can be had. */
export const offerStatuses = { notStarted: 2 } as const
export const useStatuses = { used: 2, expired: 3 } as const

export interface Coupon {
  /** The member's own coupon; a coupon on offer goes by its `hermesId`, and in blocks by the promotion's `id`, if it has one. */
  id?: Id
  hermesId: Id
  title?: string
  couponType: CodeOf<typeof couponTypes>
  scope?: CodeOf<typeof couponScopes>
  /** One of `couponSubTypes`, or any other for an amount. */
  subType: number
  faceValue: number | string
  /** The order amount from which it applies; 0 or nothing: none. */
  useLimit?: number | null
  /** When it can be used, on offer, too. */
  startTime?: string
  endTime?: string
  receiveType?: CodeOf<typeof receiveTypes>
  /** What receiving it takes of the member's points. */
  spentPoints?: number
  /** The member holds one that isn't used; and may have one more, as whoever holds none may, where it says nothing. */
  isReceive?: number
  canReceive?: number
  receiveStatus?: CodeOf<typeof receiveStatuses>
  isSupportGive?: number | boolean
  /** Its rules, which may hold markup: one of the two will do. */
  desc?: string
  descZh?: string
  channelNames?: string[] | string
  platformTypeNames?: string[] | string
  /** Where it can be used: in the app only with a `platformTypes` of 1. None: everywhere. */
  channelCodes?: CodeOf<typeof salesChannels>[]
  platformTypes?: number[]
  unusableReasons?: string[]
  couponCode?: string
  /** On offer one of `offerStatuses`, in the use records one of `useStatuses`. */
  status?: number
  giveStatus?: CodeOf<typeof giveStatuses>
}

export interface CouponHelp {
  id: Id
  /** How many friends it takes in all. */
  helpers: number
  /** Those who have helped. */
  items?: { userHeaderImg?: string; userName?: string }[]
}

/** Anything else has failed. */
export const helpStatuses = { running: 1, succeeded: 2 } as const

/** A coupon that friends help to unlock. */
export interface CouponHelpRecord extends Coupon {
  /** The help's. */
  id: Id
  /** One of `helpStatuses`. */
  status: number
  /** How many friends are still needed, and until when they can help. */
  leftNum: number
  expireTime?: string
}

interface MyCouponQuery extends Partial<Pick<Coupon, 'couponType' | 'receiveStatus' | 'scope'>> {
  /** 0: what can't be used now. What was used, has expired or is given away stands in the use records alone. */
  canUse: number
  /** 0: those without one. */
  useLimit?: number
}

/** The coupons that can be had now, and those of them that the member holds. Blocks also show what hasn't begun. */
export const couponCentreList = (data: Paging & Pick<Coupon, 'receiveType'>) =>
  getList<Coupon>('/hermes-web/frontapi/couponcenter/coupon/list', {
    platformType: guidActivityPlatform,
    ...data,
  })
export const couponCentreDetail = (data: { hermesId: Id }) =>
  getRecord<Coupon>('/hermes-web/frontapi/couponcenter/coupon/get', data)

/** Who has helped to unlock a coupon. Asked without an `id`, it begins the member's help, if none is running. */
export const couponHelpInfo = (data: { hermesId: Id; id?: Id }) =>
  getRecord<CouponHelp>('/hermes-web/frontapi/couponhelp/info/get', data)
export const couponHelpList = (data: Paging) =>
  getList<CouponHelpRecord>('/hermes-web/frontapi/couponhelp/record/list', data)
/** Of those that are running. */
export const couponHelpListCount = () => getNumber('/hermes-web/frontapi/couponhelp/record/count/get', {})
/** Resolves when the member may share this coupon now. */
export const shareCheck = (data: { hermesId: Id }) => getValue('/hermes-web/frontapi/couponhelp/share/check/get', data)

export const myCouponCount = (data: Partial<MyCouponQuery>) =>
  getRecord<{ productNum: number; freightNum: number }>('/hermes-web/frontapi/mycoupon/count/get', {
    platformType: guidActivityPlatform,
    ...data,
  }).then(orNone({ productNum: 0, freightNum: 0 }))
export const myCouponList = (data: MyCouponQuery & Paging) =>
  getList<Coupon>('/hermes-web/frontapi/mycoupon/coupon/list', { platformType: guidActivityPlatform, ...data })
export const myCouponDetail = (data: { id: Id }) => getRecord<Coupon>('/hermes-web/frontapi/mycoupon/coupon/get', data)
/** Used are also those that are given away, or are being given. */
export const myCouponUseRecord = (data: Paging & { status: CodeOf<typeof useStatuses> }) =>
  getList<Coupon>('/hermes-web/frontapi/mycoupon/userecord/list', data)
/** Takes back a coupon that was given away. */
export const myCouponGiveCancel = (data: { id: Id }) =>
  postAgain('/hermes-web/frontapi/mycoupon/give/cancel/update', data)

/**
 * `id` is the coupon's `hermesId`, or the `id` that a block of a retailer-made page has for the promotion: the own coupon may
 * bear either as its `hermesId`. Answers the amount that a random coupon drew.
 */
export const receiveCoupon = (data: { id: Id }, hermesId: Id = data.id) =>
  sendOnce({
    name: `coupon ${data.id}`,
    place: 'MyCoupon',
    send: () =>
      postRecord<Pick<Coupon, 'faceValue' | 'isReceive' | 'canReceive'>>(
        '/hermes-web/frontapi/common/user/coupon/receive',
        { activityPlatform: guidActivityPlatform, ...data },
      ).then(orNone({})),
    ...answeredAs(
      byNewRow(async () => {
        // Some hold only later, or in another of the shop's apps.
        const lists = await Promise.all([1, 0].map((canUse) => myCouponList({ canUse, page: 1, limit: 100 })))
        const ids = [data.id, hermesId].map(String)
        return lists.flatMap((list) => list.data).filter((coupon) => ids.includes(String(coupon.hermesId)))
      }),
      async ({ faceValue }) => {
        const offer = (await askInTime(() => couponCentreDetail({ hermesId })))?.data
        const { isReceive, canReceive } = offer ?? ({} as Partial<Coupon>)
        return { data: { faceValue, isReceive, canReceive } }
      },
    ),
  })
