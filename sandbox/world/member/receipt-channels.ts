import { receiptChannelTypes } from '@/api/codes/account'
import type { ReceiptChannel } from '@/api/receipt-channel'
import { table } from '../tools/table'

/** Account to which a member's withdrawals can be paid. Numbers are stored in full here, and masked in responses. */
export interface SavedReceiptChannel extends Omit<ReceiptChannel, 'id'> {
  id: number
  memberId: number
}

const demoMemberFields = { memberId: 10001, accountName: '林小满' }

export const receiptChannels = table<SavedReceiptChannel>('receiptChannels', () => [
  { ...demoMemberFields, id: 1, type: receiptChannelTypes.alipay, accountNo: '13800000000', isDefault: true },
  {
    ...demoMemberFields,
    id: 2,
    type: receiptChannelTypes.bankCard,
    accountNo: '6214860212340621',
    isDefault: false,
    bankName: '招商银行',
  },
])
export const receiptChannelsOf = (memberId: number) =>
  receiptChannels.filter((channel) => channel.memberId === memberId)
