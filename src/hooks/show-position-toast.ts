import { showToast } from '@/kit/feedback'
import { minCache } from '@/utils/min-cache'

/** Reminds a shopper whose place is unknown; the page that was asked for opens all the same. */
export async function showPositionToast(): Promise<void> {
  if (!minCache.get('position')?.longitude) showToast({ title: '开启定位,享受精彩生活' })
}
