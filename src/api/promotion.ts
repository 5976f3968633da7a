import { orNone } from '@/utils/or-none'
import { getRecord } from './ask'
import type { Id } from './types'

/** What the cart's goods for one promotion come to, and what is missing for it. */
export const getHermesAmount = (data: { hermesId: Id; storeId?: Id; businessType: number }) =>
  getRecord<{ paymentAmount: number; tips?: string }>('/frontier-trade-web/frontapi/cart/hermes/amount/get', data).then(
    orNone({ paymentAmount: 0 }),
  )
