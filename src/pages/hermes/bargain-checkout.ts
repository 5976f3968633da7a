import type { BargainOrder, BargainSummary } from '@/api/bargain'
import type { Router } from '@/kit/pages'
import { businessTypes } from '@/store/shop'
import { formHasValue } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'
import { guidActivityPlatform as activityPlatform } from '@/utils/platform'

/** Buys what friends have brought down to its lowest price, for the address that the bargain began with. */
export function goToPay(bargain: BargainOrder | BargainSummary, router: Router) {
  const { id, userAddressId, mpId, hermesId, ingredientList, children } = bargain
  const line = { num: 1, ...formHasValue({ storeMpId: mpId, mainHermesId: hermesId, ingredientList, children }) }
  minCache.set('OrderConfirmParams', {
    businessType: businessTypes.bargain,
    activityPlatform,
    bargainOrderId: id,
    userAddressId,
    mpList: [line],
  })
  void router.push({ name: 'OrderConfirm' })
}
