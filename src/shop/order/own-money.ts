import { orderSource } from '@/api/codes/order'
import type { OrderRecord } from '@/api/my-order'

/**
 * Returns the number of points that an order of the points mall costs. undefined for all other orders, even if points
 * paid for a part of them.
 */
export const pointsPrice = (order: Pick<OrderRecord, 'orderSource' | 'pmUsedPoints'>) =>
  order.orderSource === orderSource.points ? order.pmUsedPoints : undefined

/**
 * Returns the amounts in yuan that the member's own accounts and cards have paid for an order, with the names of these
 * accounts and cards.
 */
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
