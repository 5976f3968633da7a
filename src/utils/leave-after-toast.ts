import { showToast, type ToastOptions } from '@/kit/feedback'
import { router } from '@/kit/pages'

/** The page can't go on. Its caller never hears of it, so that nothing happens while the toast is up. */
export function leaveAfterToast(toast: ToastOptions): Promise<never> {
  const page = router.pages.at(-1)
  showToast(toast)
  setTimeout(() => {
    if (router.pages.length > 1 && router.pages.at(-1) === page) router.back()
  }, 2000)
  return new Promise(() => {})
}
