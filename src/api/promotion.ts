import { orNone } from '@/utils/or-none'
import { getRecord } from './ask'
import type { businessTypes } from './codes/cart'
import type { CodeOf, Id } from './types'

/** What the cart's checked goods for one promotion come to before it, in yuan, and in words what is missing for it. */
export const getHermesAmount = (data: { hermesId: Id; storeId?: Id; businessType: CodeOf<typeof businessTypes> }) =>
  getRecord<{ paymentAmount: number; tips?: string }>('/frontier-trade-web/frontapi/cart/hermes/amount/get', data).then(
    orNone({ paymentAmount: 0 }),
  )
