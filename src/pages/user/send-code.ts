import * as captchasApi from '@/api/captchas'
import { showModal } from '@/hooks'
import type { ServerReply } from '@/utils/request/min-request'

const limitReachedCode = '010021'

/**
 * Sends an SMS code, and returns whether it was sent. If the number can't get any more codes, a dialog says that the
 * last code is still valid, and `onUseLastCode` is called when the shopper confirms it.
 */
export async function sendCode(mobile: string, scene: number, onUseLastCode = () => {}): Promise<boolean> {
  try {
    await captchasApi.mobile({ mobile, scene })
    return true
  } catch (error) {
    if ((error as ServerReply).code !== limitReachedCode) throw error
    showModal({ title: '', content: '发送验证码到达上限，请以最后一次验证码为准', confirm: onUseLastCode })
    return false
  }
}
