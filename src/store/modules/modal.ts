import { defineStore } from 'pinia'
import { watch } from 'vue'
import { router } from '@/kit/pages'
import { settings } from '@/utils/settings'

/** The page's dialog. Sizes are rpx. */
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
  /** The page instance that asked: only its own dialog shows. */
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

/** The dialog of the page on top; `confirm` and `cancel` tell the answer. */
export function showModal(fields: ModalParams): void {
  const modal = useModalStore()
  modal.setModalParams(fields)
  modal.setModalShow(true)
}

/** Asks in the page's dialog: `if (await confirm({ content: '…' }))`. Closed in any other way it is a no. */
export const confirm = (fields: Omit<ModalParams, 'confirm' | 'cancel'>): Promise<boolean> =>
  new Promise((answer) => {
    showModal({ showCancelButton: true, ...fields, confirm: () => answer(true) })
    const modal = useModalStore()
    const stop = watch([() => modal.show, () => modal.params], () => {
      stop()
      answer(false)
    })
  })
