import type { OrderRecord } from '@/api/my-order'
import { orderStatus } from '@/api/order-status'

/** Of a pre-sale, whose balance isn't due yet. */
export const depositPaid = 20
export const paidOnDelivery = 2

/** Whether the shopper has something to pay in the app now. */
export function waitsForPayment({ headerVO, ...order }: OrderRecord): boolean {
  const { orderStatus: status, presell, orderPaymentType } = { ...order, ...headerVO }
  return status === orderStatus.toPay && presell?.status !== depositPaid && orderPaymentType !== paidOnDelivery
}
