import { useRouter, type PageName } from '@/kit/pages'
import { refusalOf } from '@/utils/failures'
import type { ServerReply } from '@/utils/request/min-request'

const serverFault = 500

/** Receives what a friend has shared. How that went tells the page `result`, as soon as somebody knows it. */
export function useReceipt(result: PageName, shareCode: string) {
  const router = useRouter()
  const showResult = (success: number, { code, message: msg }: Pick<ServerReply, 'code' | 'message'>) =>
    router.push({ name: result, params: { msg, success, shareCode, code } })

  return async (ask: () => Promise<Pick<ServerReply, 'code' | 'message'>>) => {
    try {
      await showResult(1, await ask())
    } catch (error) {
      const message = refusalOf(error)
      const { code, statusCode } = error as ServerReply
      if (!message || statusCode === serverFault) throw error // nobody knows yet whether it was received
      await showResult(0, { code, message })
    }
  }
}
