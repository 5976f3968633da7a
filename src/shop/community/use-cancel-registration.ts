import { cancelActivity } from '@/api/activity-registration'
import type { Id } from '@/api/types'
import { confirm, useAction } from '@/hooks'
import { sendOnce } from '@/utils/send-once'

/**
 * Takes back a registration, if the shopper means it. `settled` hears whether it is known to be gone; `isCancelled` can
 * find that out when the answer gets lost.
 */
export function useCancelRegistration(settled: (isGone: boolean) => unknown, isCancelled?: () => Promise<boolean>) {
  const once = sendOnce()
  return useAction(async (id: Id) => {
    if (!(await confirm({ title: '提示', content: '确定取消报名吗？' }))) return
    const send = () => cancelActivity({ id })
    let isGone = false
    try {
      await (isCancelled ? once(send, isCancelled) : send())
      isGone = true
    } finally {
      await settled(isGone)
    }
  })
}
