import { couponScopes, receiveStatuses, type Coupon } from '@/api/coupon'
import { formatTime } from '@/utils/server-time'

/** Coupon in a list. If `statusStr` is set, it replaces the usual labels "新得" and "快过期". */
export interface ShownCoupon extends Coupon {
  statusStr?: string
  /** Look of the label, such as "xd" for a new coupon or "kgq" for one that expires soon. */
  statusType?: string
}

const receiveStates: Record<number, Pick<ShownCoupon, 'statusStr' | 'statusType'>> = {
  [receiveStatuses.justReceived]: { statusStr: '新得', statusType: 'xd' },
  [receiveStatuses.expiresSoon]: { statusStr: '快过期', statusType: 'kgq' },
}
export const couponStatusLabelOf = (status?: number) => receiveStates[status ?? 0] ?? {}

export const couponScopeTexts: Record<number, string> = {
  [couponScopes.platform]: '平台券',
  [couponScopes.store]: '店铺券',
}

export const couponThresholdText = (useLimit?: number | string | null) =>
  Number(useLimit ?? 0) === 0 ? '无门槛' : `满${useLimit}使用`

export const couponPeriodText = (startTime?: string, endTime?: string, dash = '-', format = 'YYYY.MM.DD') =>
  startTime && endTime ? [startTime, endTime].map((time) => formatTime(time, format)).join(dash) : ''
