import * as captchasApi from '@/api/captchas'
import { showModal } from '@/hooks'
import type { ServerReply } from '@/utils/request/min-request'
import { tellFailure } from '@/utils/failures'

const limitReached = '010021'

/** Answers whether a code is on its way. Once no more are sent, `useLastOne` follows on the explanation. */
export async function sendCode(mobile: string, scene: number, useLastOne = () => {}): Promise<boolean> {
  try {
    await captchasApi.mobile({ mobile, scene })
    return true
  } catch (error) {
    if ((error as ServerReply).code === limitReached)
      showModal({ title: '', content: '发送验证码到达上限，请以最后一次验证码为准', confirm: useLastOne })
    else tellFailure(error)
    return false
  }
}
