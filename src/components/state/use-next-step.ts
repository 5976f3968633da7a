import { useLoginGate } from '@/hooks'
import { useRouter } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'

/**
 * Messages of the server which say that a record no longer exists or isn't the member's. Another request wouldn't help.
 */
const missingRecordMessages = /不存在|没有找到|^您没有|不属于|已(被)?(删除|下架|结束|解散|失效|关闭|取消|解绑)/

/**
 * Returns a function that chooses the button to be shown in place of a missing record or list. The button retries if
 * that can help. Otherwise it opens the login or the home page.
 */
export function useNextStep() {
  const router = useRouter()
  const login = useLoginStore()
  const needLogin = useLoginGate()
  return (reason = '', retry?: () => unknown) => {
    if (missingRecordMessages.test(reason)) return { buttonTxt: '去逛逛', onClick: () => void router.pushTab('Index') }
    if (!login.isLoggedIn && reason.includes('登录')) return { buttonTxt: '去登录', onClick: () => void needLogin() }
    return retry && { buttonTxt: '重试', onClick: () => void retry() }
  }
}
