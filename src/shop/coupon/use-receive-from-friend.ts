import { useRouter, type Query } from '@/kit/pages'
import { loginTargetFor } from '@/router/gate'
import { useLoginStore } from '@/store/modules/login'
import { refusalTextOf } from '@/utils/failures'
import type { ServerReply } from '@/utils/request/min-request'
import { isOutcomeUnknown } from '@/utils/sending'

const serverErrorStatus = 500

interface Options {
  /** Whether guests have to log in before they see what they have received. */
  isForMembers?: boolean
}

/** Returns a function that receives a friend's coupon or discount code, then opens the page `name` with the result. */
export function useReceiveFromFriend(
  name: 'MyCouponResult' | 'MyDiscountCodeResult',
  shareCode: string,
  { isForMembers }: Options = {},
) {
  const router = useRouter()
  const login = useLoginStore()

  function showResult(success: number, { code, message: msg }: Pick<ServerReply, 'code' | 'message'>) {
    const params: Query = { success, shareCode, code }
    if (success && isForMembers && !login.isLoggedIn) return router.push(loginTargetFor({ name, query: params }))
    // The message isn't part of the page's url, since anybody could write any text into a url.
    return router.push({ name, params, given: { msg } })
  }

  return async (receive: () => Promise<Pick<ServerReply, 'code' | 'message'>>) => {
    try {
      await showResult(1, await receive())
    } catch (error) {
      const message = refusalTextOf(error)
      const { code, statusCode } = error as ServerReply
      // Throws the error unless the server has clearly refused, since the coupon may have been received.
      if (!message || statusCode === serverErrorStatus || isOutcomeUnknown(error)) throw error
      await showResult(0, { code, message })
    }
  }
}
