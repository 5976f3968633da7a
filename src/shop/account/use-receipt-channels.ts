import { computed, ref } from 'vue'
import { receiptChannelTypes } from '@/api/codes/account'
import * as receiptChannelApi from '@/api/receipt-channel'
import type { ReceiptChannel } from '@/api/receipt-channel'
import { useRecord } from '@/hooks'
import { minCache } from '@/utils/min-cache'
import { sameId } from '@/utils/same-id'

export const channelNames: Record<number, string> = {
  [receiptChannelTypes.alipay]: '支付宝',
  [receiptChannelTypes.wechat]: '微信',
  [receiptChannelTypes.bankCard]: '银行卡',
}

/**
 * Loads the accounts that can receive a member's withdrawals. `checked` is the account that the member has chosen, or
 * else the default one.
 */
export function useReceiptChannels() {
  const checkedId = ref(minCache.get('checkedChannelId'))
  const channels = useRecord<ReceiptChannel[]>(async () => {
    checkedId.value = minCache.get('checkedChannelId')
    const { data } = await receiptChannelApi.get()
    return { data: Array.isArray(data) ? data : [] } // with an empty list, the page offers to add an account
  })
  const checked = computed(
    () =>
      channels.data?.find(({ id }) => sameId(id, checkedId.value)) ?? channels.data?.find(({ isDefault }) => isDefault),
  )
  return { channels, checked }
}
