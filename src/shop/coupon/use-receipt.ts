import { useRouter, type Query } from '@/kit/pages'
import { toLogin } from '@/router/gate'
import { useLoginStore } from '@/store/modules/login'
import { refusalOf } from '@/utils/failures'
import type { ServerReply } from '@/utils/request/min-request'
import { isUnknown } from '@/utils/sending'

const serverFault = 500

interface Options {
  /** Who isn't logged in sees only after the login what was received. */
  isForMembers?: boolean
}

/** Receives what a friend has shared. How that went tells the page `name`, as soon as somebody knows it. */
export function useReceipt(
  name: 'MyCouponResult' | 'MyDiscountCodeResult',
  shareCode: string,
  { isForMembers }: Options = {},
) {
  const router = useRouter()
  const login = useLoginStore()

  function showResult(success: number, { code, message: msg }: Pick<ServerReply, 'code' | 'message'>) {
    const params: Query = { success, shareCode, code }
    if (success && isForMembers && !login.isLoggedIn) return router.push(toLogin({ name, query: params }))
    // Words in an address could be anybody's.
    return router.push({ name, params, given: { msg } })
  }

  return async (ask: () => Promise<Pick<ServerReply, 'code' | 'message'>>) => {
    try {
      await showResult(1, await ask())
    } catch (error) {
      const message = refusalOf(error)
      const { code, statusCode } = error as ServerReply
      // Nobody knows yet whether it was received.
      if (!message || statusCode === serverFault || isUnknown(error)) throw error
      await showResult(0, { code, message })
    }
  }
}
