import { defineStore } from 'pinia'
import { watch } from 'vue'
import { router } from '@/kit/pages'
import { settings } from '@/utils/settings'

/** Default settings of all dialogs. Sizes are in rpx. */
export const params = {
  content: '',
  title: '提示',
  width: 600 as number | string,
  showTitle: false,
  showTitleIcon: false,
  titleIcon: 'checked',
  titleIconSize: 40,
  titleIconColor: '#04B854',
  tip: '',
  textAlign: 'center',
  maskCloseAble: false,
  model: 'style1',
  showConfirmButton: true,
  showCancelButton: false,
  showBottomClose: false,
  showCloseIcon: false,
  confirmText: '确认',
  cancelText: '取消',
  confirmColor: settings.css['--primary-c'],
  cancelColor: settings.css['--font-regular-c'],
  borderRadius: 16 as number | string,
  asyncClose: false,
  negativeTop: 0,
  slot: false,
  confirm: (): unknown => undefined,
  cancel: (): unknown => undefined,
}

export interface ModalParams extends Partial<typeof params> {
  weight?: string | number
  color?: string
  top?: string | number
  display?: string
  /** Id of the page that opens the dialog. Each page has its own dialog. */
  pageId?: string
}

export const useModalStore = defineStore('modal', {
  state: () => ({
    show: false,
    params: { ...params } as typeof params & ModalParams,
  }),
  actions: {
    setModalParams(fields: ModalParams) {
      this.params = { ...params, pageId: router.pages.at(-1)?.id, ...fields }
    },
    setModalShow(isShown: boolean) {
      this.show = isShown
    },
  },
})

/** Opens the dialog of the page on top. The shopper's choice calls `confirm` or `cancel`. */
export function showModal(fields: ModalParams): void {
  const modal = useModalStore()
  modal.setModalParams(fields)
  modal.setModalShow(true)
}

/**
 * Asks a question in the page's dialog: `if (await confirm({ content: '…' }))`. Returns whether the shopper has
 * confirmed. Closing the dialog in any other way means no.
 */
export const confirm = (fields: Omit<ModalParams, 'confirm' | 'cancel'>): Promise<boolean> =>
  new Promise((answer) => {
    showModal({ showCancelButton: true, ...fields, confirm: () => answer(true) })
    const modal = useModalStore()
    const stop = watch([() => modal.show, () => modal.params], () => {
      stop()
      answer(false)
    })
  })
