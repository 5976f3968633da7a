import type { BargainOrder, BargainSummary } from '@/api/bargain'
import { businessTypes } from '@/api/codes/cart'
import type { Router } from '@/kit/pages'
import { switchToStoreOfProductIfNeeded } from '@/shop/goods/switch-store'
import { openCheckout } from '@/shop/payment/open-checkout'
import { formHasValue } from '@/utils/form-has-value'

/**
 * Opens the checkout for a bargain whose price friends have cut to the lowest one. The goods go to the address that the
 * shopper chose when the bargain started.
 */
export async function goToPay(bargain: BargainOrder | BargainSummary, router: Router) {
  const { id, userAddressId, mpId, hermesId, ingredientList, children } = bargain
  if (!(await switchToStoreOfProductIfNeeded(mpId))) return
  const line = { num: 1, ...formHasValue({ storeMpId: mpId, mainHermesId: hermesId, ingredientList, children }) }
  await openCheckout(router, {
    businessType: businessTypes.bargain,
    bargainOrderId: id,
    userAddressId,
    mpList: [line],
  })
}
