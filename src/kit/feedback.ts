import { shallowReactive } from 'vue'

export interface ToastOptions {
  title: string
  icon?: 'none' | 'success' | 'error'
  /** In ms. */
  duration?: number
  /** Holds back taps while the toast is up. */
  mask?: boolean
}

export interface SystemModalOptions {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
}

interface Dialog extends SystemModalOptions {
  answer: (isConfirmed: boolean) => void
}

/** What `KitFeedback` draws above all pages. */
export const feedback = shallowReactive({
  toast: undefined as ToastOptions | undefined,
  loading: undefined as { title: string; mask: boolean } | undefined,
  dialog: undefined as Dialog | undefined,
})

let timer: ReturnType<typeof setTimeout> | undefined

/** The newest toast replaces the one before. */
export function showToast(options: ToastOptions): void {
  clearTimeout(timer)
  feedback.toast = options
  timer = setTimeout(() => (feedback.toast = undefined), options.duration ?? 1500)
}

export function showLoading(title = '', mask = false): void {
  feedback.loading = { title, mask }
}

export function hideLoading(): void {
  feedback.loading = undefined
}

let last: Promise<unknown> = Promise.resolve()

/** Dialogs wait for each other. Resolves with whether the shopper confirmed. */
export function showSystemModal(options: SystemModalOptions): Promise<boolean> {
  const answer = last.then(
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
  last = answer
  return answer
}
