import { defineStore } from 'pinia'
import { router, type Target } from '@/kit/pages'

export interface ToastParams {
  title: string
  icon?: string
  type?: 'success' | 'error' | 'loading'
  /** In ms. */
  duration?: number
  /** Called once, when the toast has gone. */
  callback?: () => void
  /** The page to open then, with `replace` in the place of the current one. */
  to?: Target | null
  replace?: boolean
  /** The page instance that asked: only its own toast shows. */
  pageId?: string
}

const defaults = { to: null as Target | null, replace: false, title: '', icon: '', duration: 2000 }

export const useToastStore = defineStore('toast', {
  state: () => ({
    show: false,
    params: { ...defaults } as typeof defaults & ToastParams,
  }),
  actions: {
    setToastParams(fields: ToastParams) {
      this.params = { ...defaults, pageId: router.pages.at(-1)?.id, ...fields }
    },
    setToastShow(isShown: boolean) {
      this.show = isShown
    },
  },
})

/** The toast of the page on top. */
export function showToast(fields: ToastParams): void {
  const toast = useToastStore()
  toast.setToastParams(fields)
  toast.setToastShow(true)
}
