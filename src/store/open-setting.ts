import { hasPermission, openSetting as openPhoneSettings } from '@/kit/permissions'
import { confirm } from './modules/modal'

interface SettingPrompt {
  title?: string
  content: string
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
}

/**
 * Leads the shopper to the phone's settings if the app isn't allowed to read the position. Resolves with the
 * permissions that are granted afterwards. `authSetting` is empty if the app was already allowed to. Rejects if the
 * shopper refuses.
 */
export async function openSetting({
  title = '提示',
  content,
  confirmText = '确定',
  cancelText = '取消',
  showCancel = false,
}: SettingPrompt): Promise<{ authSetting: Record<string, boolean> }> {
  if (await hasPermission('location')) return { authSetting: {} }
  if (await confirm({ title, content, confirmText, cancelText, showCancelButton: showCancel }))
    return openPhoneSettings()
  throw { errMsg: 'cancel:ok' }
}
