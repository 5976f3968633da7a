import type { OrderOperation, OrderRecord } from '@/api/my-order'

export const orderButtonTexts = {
  canPay: '去支付',
  canPayBooking: '支付定金',
  canPayRemaining: '支付尾款',
  canConfirmReceive: '确认收货',
  canDelayReceive: '延长收货',
  canQueryShipping: '查看物流',
  canViewCoupon: '查看券码',
  canGetCarmine: '获取卡密',
  canInviteFriend: '邀请好友',
  canCollection: '采集/邮寄样本',
  canDownloadReport: '采集/下载报告',
  canReview: '去评价',
  canImmediatelyEvaluate: '立即评价',
  canAfterSale: '申请售后',
  canRequireInvoice: '申请开票',
  canReorderInvoice: '换开发票',
  canShowInvoice: '查看发票',
  canRecart: '再次购买',
  canUpdateAddress: '修改地址',
  canCancel: '取消订单',
  canDelete: '删除订单',
} satisfies Record<Exclude<OrderOperation, 'canUpdateServiceDate'>, string>
export type OrderButton = keyof typeof orderButtonTexts

/**
 * Returns the buttons for an order. `row` contains the three most important ones, with the main button at the end.
 * `more` contains the others, for the "更多" menu.
 */
export function orderButtons({ operations = {} }: Pick<OrderRecord, 'operations'>) {
  const keys = (Object.keys(operations) as OrderButton[])
    .filter((key) => key in orderButtonTexts && operations[key]?.display)
    .toSorted((a, b) => operations[b]!.sort - operations[a]!.sort)
  return { more: keys.slice(0, -3), row: keys.slice(-3) }
}
