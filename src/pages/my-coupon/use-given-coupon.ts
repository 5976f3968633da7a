import { shareParam } from '@/api/common'
import type { Coupon } from '@/api/coupon'
import { useRecord } from '@/hooks'
import { isRecord } from '@/utils/form-has-value'

/** The coupon that a friend has shared; the page does without it when the link no longer tells of one. */
export const useGivenCoupon = (shareCode: string) =>
  useRecord<Coupon>(
    async () => {
      const { data } = await shareParam({ shareCode })
      const coupon = JSON.parse(data.bizValue)
      return { data: isRecord(coupon) ? (coupon as unknown as Coupon) : undefined }
    },
    { ask: 'once' },
  )
