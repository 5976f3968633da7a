import { cancelActivity } from '@/api/activity-registration'
import type { Id } from '@/api/types'
import { confirm } from '@/hooks'

/**
 * Returns an action that cancels a registration, after the shopper has confirmed this. It then calls `onFinished`,
 * where `isCancelled` says whether the server has accepted the request.
 */
export const useCancelRegistration = (onFinished: (isCancelled: boolean) => unknown) => async (id: Id) => {
  if (!(await confirm({ title: '提示', content: '确定取消报名吗？' }))) return
  let isCancelled = false
  try {
    await cancelActivity({ id })
    isCancelled = true
  } finally {
    void onFinished(isCancelled)
  }
}
