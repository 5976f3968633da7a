import { showToast, type ToastOptions } from '@/kit/feedback'
import { router } from '@/kit/pages'
import { pause } from './pause'

/**
 * The page can't go on, and closes when the toast has been read. Until then its caller does nothing; then it hears of a
 * refusal that has been told, since the page stays where another has come to lie over it.
 */
export async function leaveAfterToast(toast: ToastOptions): Promise<never> {
  const page = router.pages.at(-1)
  showToast(toast)
  await pause(2000)
  if (router.pages.length > 1 && router.pages.at(-1) === page) router.back()
  throw { message: toast.title }
}
