import { shallowReactive } from 'vue'

export interface ToastOptions {
  title: string
  icon?: 'none' | 'success' | 'error'
  /** In ms. By default as long as it takes to read. */
  duration?: number
  /** Called when the toast has gone by itself: a newer one drops it. */
  callback?: () => void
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

/** Stands above all pages, so that it can still be read after a step back. The newest replaces the one before. */
export function showToast(options: ToastOptions): void {
  clearTimeout(timer)
  feedback.toast = options
  const { title, duration, callback } = options
  const end = () => {
    feedback.toast = undefined
    callback?.()
  }
  timer = setTimeout(() => {
    if (duration || title.length <= 10) return end()
    feedback.toast = { ...options, mask: false }
    timer = setTimeout(end, 200 * title.length - 2000)
  }, duration || 2000)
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
