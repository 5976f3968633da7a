import type { OrderRecord } from '@/api/my-order'
import { orderPaymentTypes } from '@/api/order-codes'
import { orderStatus } from '@/api/order-status'
import { presellStatus } from '@/api/presell-status'

/** Whether the shopper has something to pay in the app now. */
export function waitsForPayment({ headerVO, ...order }: OrderRecord): boolean {
  const { orderStatus: status, presell, orderPaymentType } = { ...order, ...headerVO }
  return (
    status === orderStatus.toPay &&
    presell?.status !== presellStatus.waiting &&
    orderPaymentType !== orderPaymentTypes.onDelivery
  )
}
