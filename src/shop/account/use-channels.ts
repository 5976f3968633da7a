import { computed, ref } from 'vue'
import { channelTypes } from '@/api/codes/account'
import * as receiptChannelApi from '@/api/receipt-channel'
import type { ReceiptChannel } from '@/api/receipt-channel'
import { useRecord } from '@/hooks'
import { minCache } from '@/utils/min-cache'
import { sameId } from '@/utils/same-id'

export const channelNames: Record<number, string> = {
  [channelTypes.alipay]: '支付宝',
  [channelTypes.wechat]: '微信',
  [channelTypes.bankCard]: '银行卡',
}

/** The accounts that money can be paid out to, and the one that the next withdrawal goes to. */
export function useChannels() {
  const checkedId = ref(minCache.get('checkedChannelId'))
  const channels = useRecord<ReceiptChannel[]>(async () => {
    checkedId.value = minCache.get('checkedChannelId')
    const { data } = await receiptChannelApi.get()
    return { data: Array.isArray(data) ? data : [] } // who has none yet can add one
  })
  const checked = computed(
    () =>
      channels.data?.find(({ id }) => sameId(id, checkedId.value)) ?? channels.data?.find(({ isDefault }) => isDefault),
  )
  return { channels, checked }
}
