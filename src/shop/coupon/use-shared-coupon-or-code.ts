import { shareParam } from '@/api/common'
import { useRecord } from '@/hooks'
import { logUnlessRefused } from '@/utils/failures'
import { parseRecord } from '@/utils/request/json-text'

/**
 * Loads the coupon or discount code that a friend has shared. There are no data if the link is no longer valid. An
 * error is only logged, unless `handleError` shows it.
 */
export const useSharedCouponOrCode = <CouponOrCode extends object>(shareCode: string, handleError = logUnlessRefused) =>
  useRecord<CouponOrCode>(
    async () => {
      const { data } = await shareParam({ shareCode }).catch((error) => {
        handleError('shared coupon', error)
        throw error
      })
      return { data: parseRecord<CouponOrCode>(data.bizValue) }
    },
    { loads: 'once' },
  )
