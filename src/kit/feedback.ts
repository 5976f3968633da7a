import { shallowReactive } from 'vue'

export interface ToastOptions {
  title: string
  icon?: 'none' | 'success' | 'error'
  /**
   * Time in ms for which the toast is shown. Default: 200 ms for each character of the title, but at least 2 seconds.
   */
  duration?: number
  /** Called when the toast disappears by itself, but not when a newer toast replaces it. */
  callback?: () => void
  /** Whether the toast blocks taps. Without a `duration`, it does so for at most 2 seconds. */
  mask?: boolean
}

export interface AppDialogOptions {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
}

interface Dialog extends AppDialogOptions {
  answer: (isConfirmed: boolean) => void
}

/** Toast, loading indicator and dialog that `KitFeedback` renders above all pages. */
export const feedback = shallowReactive({
  /** `shownAt` is the time in ms since the app's start. */
  toast: undefined as (ToastOptions & { shownAt: number }) | undefined,
  loading: undefined as { title: string; mask: boolean } | undefined,
  dialog: undefined as Dialog | undefined,
})

let timer: ReturnType<typeof setTimeout> | undefined

/** Shows a short message above all pages, so that it stays readable after a step back. A newer message replaces it. */
export function showToast(options: ToastOptions): void {
  clearTimeout(timer)
  const toast = (feedback.toast = { ...options, shownAt: performance.now() })
  const { title, duration, callback } = options
  const hideToast = () => {
    feedback.toast = undefined
    callback?.()
  }
  timer = setTimeout(() => {
    if (duration || title.length <= 10) return hideToast()
    feedback.toast = { ...toast, mask: false }
    timer = setTimeout(hideToast, 200 * title.length - 2000)
  }, duration || 2000)
}

export function showLoading(title = '', mask = false): void {
  feedback.loading = { title, mask }
}

export function hideLoading(): void {
  feedback.loading = undefined
}

let latestDialog: Promise<unknown> = Promise.resolve()

/** Shows a dialog as soon as all earlier ones are closed. Resolves with whether the shopper confirmed. */
export function showAppDialog(options: AppDialogOptions): Promise<boolean> {
  const answer = latestDialog.then(
    () =>
      new Promise<boolean>((resolve) => {
        feedback.dialog = {
          ...options,
          answer(isConfirmed) {
            feedback.dialog = undefined
            resolve(isConfirmed)
          },
        }
      }),
  )
  latestDialog = answer
  return answer
}
