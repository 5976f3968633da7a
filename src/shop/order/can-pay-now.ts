import { orderPaymentTypes, orderStatus, presellStatus } from '@/api/codes/order'
import type { OrderRecord } from '@/api/my-order'

/** Whether the shopper can pay for the order in the app now. */
export function canPayNow({ headerVO, ...order }: OrderRecord): boolean {
  const { orderStatus: status, presell, orderPaymentType } = { ...order, ...headerVO }
  return (
    status === orderStatus.toPay &&
    presell?.status !== presellStatus.waiting &&
    orderPaymentType !== orderPaymentTypes.onDelivery
  )
}
