import { watch } from 'vue'
import { hideLoading, showLoading } from '@/kit/feedback'
import { askInTime } from '@/utils/sending'

/**
 * For a tap that comes before what decides about it: it waits for that, and the shopper sees so. What nobody can tell
 * holds it up for some seconds only.
 */
export async function untilKnown(
  isKnown: () => boolean,
  ask: () => Promise<unknown> = () => new Promise((known) => watch(isKnown, known, { once: true })),
  longest = 15_000,
): Promise<void> {
  if (isKnown()) return
  showLoading('加载中...', true)
  await askInTime(ask, longest)
  hideLoading()
}
