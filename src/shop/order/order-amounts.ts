import { orderSource } from '@/api/codes/order'
import type { OrderRecord } from '@/api/my-order'

/** Returns the price in points of an order of the points mall, or `undefined` for other orders. */
export const pointsMallOrderPriceOf = (order: Pick<OrderRecord, 'orderSource' | 'pmUsedPoints'>) =>
  order.orderSource === orderSource.points ? order.pmUsedPoints : undefined

/**
 * Returns the amounts in yuan that the member's own accounts and cards have paid for an order, with the names of these
 * accounts and cards.
 */
export function ownAccountPayments({ orderShareAmount: amounts = {} }: Pick<OrderRecord, 'orderShareAmount'>) {
  const paid = {
    积分: amounts.pmUsedMoney,
    佣金: amounts.pmPaidByAccount,
    钱包: amounts.extField1,
    礼品卡: amounts.pmGiftCardAmount,
    提货卡: amounts.pickupCardAmount,
  }
  return Object.entries(paid).filter(([, amount]) => amount)
}
