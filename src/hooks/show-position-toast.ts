import { showToast } from '@/kit/feedback'
import { minCache } from '@/utils/min-cache'

/**
 * Shows a hint to switch on the phone's location, if the shopper's position is unknown. Callers go on in any case, such
 * as by opening a page.
 */
export async function showPositionToast(): Promise<void> {
  if (!minCache.get('position')?.longitude) showToast({ title: '开启定位,享受精彩生活' })
}
