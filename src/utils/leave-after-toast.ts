import { showToast, type ToastOptions } from '@/kit/feedback'
import { router } from '@/kit/pages'
import { pause } from './pause'
import type { ServerReply } from './request/min-request'

/**
 * The page can't go on, and closes when the toast has been read. Until then its caller does nothing; then it hears of the
 * refusal, since the page stays where another has come to lie over it. Without its code that would pass for a lost answer,
 * and be asked for again.
 */
export async function leaveAfterToast(
  toast: ToastOptions,
  refusal: Pick<ServerReply, 'code' | 'message'>,
): Promise<never> {
  const page = router.pages.at(-1)
  showToast(toast)
  await pause(2000)
  if (router.pages.length > 1 && router.pages.at(-1) === page) router.back()
  throw refusal
}
