import { orderSource } from '@/api/codes/order'
import type { OrderRecord } from '@/api/my-order'

/** What points goods cost beside money. Other orders, too, may have been paid with points in part. */
export const pointsPrice = (order: Pick<OrderRecord, 'orderSource' | 'pmUsedPoints'>) =>
  order.orderSource === orderSource.points ? order.pmUsedPoints : undefined

/** What the member's own accounts and cards have paid of an order, each with its name. */
export function ownMoney({ orderShareAmount: shares = {} }: Pick<OrderRecord, 'orderShareAmount'>) {
  const paid = {
    积分: shares.pmUsedMoney,
    佣金: shares.pmPaidByAccount,
    钱包: shares.extField1,
    礼品卡: shares.pmGiftCardAmount,
    提货卡: shares.pickupCardAmount,
  }
  return Object.entries(paid).filter(([, amount]) => amount)
}
