import { orNone } from '@/utils/or-none'
import { getRecord } from './ask'
import type { businessTypes } from './codes/cart'
import type { CodeOf, Id } from './types'

/**
 * Returns the total of the checked products in the cart that belong to a promotion, in yuan and before the promotion's
 * discount. `tips` is a text that says what is still missing for the promotion.
 */
export const getHermesAmount = (data: { hermesId: Id; storeId?: Id; businessType: CodeOf<typeof businessTypes> }) =>
  getRecord<{ paymentAmount: number; tips?: string }>('/frontier-trade-web/frontapi/cart/hermes/amount/get', data).then(
    orNone({ paymentAmount: 0 }),
  )
