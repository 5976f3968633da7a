import { getPermission, openSetting as openPhoneSettings } from '@/kit/permissions'
import { confirm } from './modules/modal'

interface SettingPrompt {
  title?: string
  content: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
}

/**
 * Leads a shopper whose phone hides its position from us to the phone's settings, and answers with what they hold
 * afterwards: nothing when there was nothing to ask for. Rejects when the shopper refuses.
 */
export async function openSetting({
  title = '提示',
  content,
  confirmText = '确定',
  cancelText = '取消',
  showCancel = false,
}: SettingPrompt): Promise<{ authSetting: Record<string, boolean> }> {
  if (await getPermission('location')) return { authSetting: {} }
  if (await confirm({ title, content, confirmText, cancelText, showCancelButton: showCancel }))
    return openPhoneSettings()
  throw { errMsg: 'cancel:ok' }
}
