import type { BargainOrder, BargainSummary } from '@/api/bargain'
import type { Router } from '@/kit/pages'
import { openCheckout } from '@/shop/payment/open-checkout'
import { businessTypes } from '@/store/shop'
import { formHasValue } from '@/utils/form-has-value'

/** Buys what friends have brought down to its lowest price, for the address that the bargain began with. */
export function goToPay(bargain: BargainOrder | BargainSummary, router: Router) {
  const { id, userAddressId, mpId, hermesId, ingredientList, children } = bargain
  const line = { num: 1, ...formHasValue({ storeMpId: mpId, mainHermesId: hermesId, ingredientList, children }) }
  void openCheckout(router, {
    businessType: businessTypes.bargain,
    bargainOrderId: id,
    userAddressId,
    mpList: [line],
  })
}
