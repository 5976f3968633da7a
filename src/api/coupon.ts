import { orNone } from '@/utils/or-none'
import { guidActivityPlatform } from '@/utils/platform'
import type { RequestOptions } from '@/utils/request/min-request'
import { quietly } from '@/utils/request/quietly'
import { askInTime, postAgain, sendOnce } from '@/utils/sending'
import { getList, getNumber, getRecord, getValue, postRecord } from './ask'
import { answeredAs, byNewRow } from './has-arrived'
import type { Id, Paging } from './types'

export interface Coupon {
  /** The member's own coupon; a coupon on offer goes by its `hermesId`. */
  id?: Id
  hermesId: Id
  title?: string
  /** 0 for goods, 1 for freight. */
  couponType: number
  /** 1 the whole platform, 2 one store. */
  scope?: number
  /** Decides how `faceValue` is read: an amount, a discount rate or a range. */
  subType: number
  faceValue: number | string
  /** The order amount from which it applies; 0 or nothing: none. */
  useLimit?: number | null
  startTime?: string
  endTime?: string
  /** 0 free, 1 for points, 2 by sharing. */
  receiveType?: number
  spentPoints?: number
  isReceive?: number
  canReceive?: number
  /** 1 newly received, 2 about to expire. */
  receiveStatus?: number
  isSupportGive?: number | boolean
  desc?: string
  descZh?: string
  channelNames?: string[] | string
  platformTypeNames?: string[] | string
  channelCodes?: string[]
  platformTypes?: number[]
  unusableReasons?: string[]
  couponCode?: string
  /** In the centre and in CMS blocks 2 is "not started"; in the use records 2 is "used", 3 "expired". */
  status?: number
  /** 1 given away and not taken yet, 2 taken. */
  giveStatus?: number
}

export interface CouponHelp {
  id: Id
  /** Friends still needed. */
  helpers: number
  items?: { userHeaderImg?: string; userName?: string }[]
}

/** Anything else has failed. */
export const helpStatuses = { running: 1, succeeded: 2 }

/** A coupon that friends help to unlock. */
export interface CouponHelpRecord extends Coupon {
  id: Id
  leftNum: number
  expireTime?: string
}

interface MyCouponQuery {
  /** 1 usable, 0 not. */
  canUse: number
  couponType?: number
  receiveStatus?: number
  scope?: number
  useLimit?: number
}

/** The coupons on offer. */
export const couponCentreList = (data: Paging & { receiveType?: number }) =>
  getList<Coupon>('/hermes-web/frontapi/couponcenter/coupon/list', {
    platformType: guidActivityPlatform,
    ...data,
  })
export const couponCentreDetail = (data: { hermesId: Id }) =>
  getRecord<Coupon>('/hermes-web/frontapi/couponcenter/coupon/get', data)

/** Who has helped to unlock a coupon. */
export const couponHelpInfo = (data: { hermesId: Id; id?: Id }) =>
  getRecord<CouponHelp>('/hermes-web/frontapi/couponhelp/info/get', data)
export const couponHelpList = (data: Paging) =>
  getList<CouponHelpRecord>('/hermes-web/frontapi/couponhelp/record/list', data)
export const couponHelpListCount = () => getNumber('/hermes-web/frontapi/couponhelp/record/count/get', {}, quietly)
/** Resolves when the member may share this coupon now. */
export const shareCheck = (data: { hermesId: Id }) => getValue('/hermes-web/frontapi/couponhelp/share/check/get', data)

export const myCouponCount = (data: Partial<MyCouponQuery>) =>
  getRecord<{ productNum: number; freightNum: number }>(
    '/hermes-web/frontapi/mycoupon/count/get',
    { platformType: guidActivityPlatform, ...data },
    quietly,
  ).then(orNone({ productNum: 0, freightNum: 0 }))
export const myCouponList = (data: MyCouponQuery & Paging) =>
  getList<Coupon>('/hermes-web/frontapi/mycoupon/coupon/list', { platformType: guidActivityPlatform, ...data })
export const myCouponDetail = (data: { id: Id }) => getRecord<Coupon>('/hermes-web/frontapi/mycoupon/coupon/get', data)
export const myCouponUseRecord = (data: Paging & { status: number }) =>
  getList<Coupon>('/hermes-web/frontapi/mycoupon/userecord/list', data)
/** Takes back a coupon that was given away. */
export const myCouponGiveCancel = (data: { id: Id }) =>
  postAgain('/hermes-web/frontapi/mycoupon/give/cancel/update', data)

/**
 * `id` is the coupon's `hermesId`; answers the amount that a random coupon drew. Blocks of retailer-made pages know an `id`
 * beside the `hermesId`, by which the own coupons may go.
 */
export const receiveCoupon = (data: { id: Id }, options?: RequestOptions, hermesId: Id = data.id) =>
  sendOnce({
    name: `coupon ${data.id}`,
    place: 'MyCoupon',
    send: () =>
      postRecord<Pick<Coupon, 'faceValue' | 'isReceive' | 'canReceive'>>(
        '/hermes-web/frontapi/common/user/coupon/receive',
        { activityPlatform: guidActivityPlatform, ...data },
        options,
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
