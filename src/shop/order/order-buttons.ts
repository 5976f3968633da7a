import type { OrderRecord } from '@/api/my-order'

/** What the shopper can do with an order, as the server names it. */
export const buttonTexts = {
  canPay: '去支付',
  canPayBooking: '支付定金',
  canPayRemaining: '支付尾款',
  canConfirmReceive: '确认收货',
  canCancel: '取消订单',
  canUpdateAddress: '修改地址',
  canRecart: '再次购买',
  canDelete: '删除订单',
}
export type OrderButton = keyof typeof buttonTexts

/** The last three stand in the row, the last of all is the main one; the others are found under "更多". */
export function orderButtons({ operations }: Pick<OrderRecord, 'operations'>) {
  const keys = Object.keys(operations ?? {})
    .filter((key): key is OrderButton => key in buttonTexts && operations[key].display)
    .toSorted((a, b) => operations[b].sort - operations[a].sort)
  return { more: keys.slice(0, -3), row: keys.slice(-3) }
}
