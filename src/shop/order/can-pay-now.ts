/*
 * Tells whether an order awaits payment now: it is unpaid, its presale isn't waiting, and it isn't
 * paid on delivery.
 */
import { orderPaymentTypes, orderStatus, presellStatus } from '@/api/codes/order'
import type { OrderRecord } from '@/api/my-order'

/**
 * Fields in `headerVO` win over those of the order itself. Without a `headerVO`, the order's own
 * fields count.
 */
export function canPayNow({ headerVO, ...order }: OrderRecord): boolean {
  const { orderStatus: status, presell, orderPaymentType } = { ...order, ...headerVO }
  return (
    status === orderStatus.toPay &&
    presell?.status !== presellStatus.waiting &&
    orderPaymentType !== orderPaymentTypes.onDelivery
  )
}
