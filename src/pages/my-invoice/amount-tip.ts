/*
 * Opens a left-aligned modal with two notes on the invoiced amount.
 */
import { showModal } from '@/hooks'

export const showAmountTip = () =>
  showModal({
    showTitle: true,
    textAlign: 'left',
    content: '<p>• 开票金额为订单实付款金额</p>• 最终金额以发票实际开具为准',
  })
