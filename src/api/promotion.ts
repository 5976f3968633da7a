import { withDefaults } from '@/utils/with-defaults'
import { getRecord } from './requests'
import type { businessTypes } from './codes/cart'
import type { CodeOf, Id } from './types'

/**
 * Returns the total of the checked products in the cart to which a promotion or a coupon applies, in yuan and before
 * its discount. `tips` tells the shopper how much is still missing for the discount.
 */
export const getHermesAmount = (data: { hermesId: Id; storeId?: Id; businessType: CodeOf<typeof businessTypes> }) =>
  getRecord<{ paymentAmount: number; tips?: string }>('/frontier-trade-web/frontapi/cart/hermes/amount/get', data).then(
    withDefaults({ paymentAmount: 0 }),
  )
