import { cancelActivity } from '@/api/activity-registration'
import type { Id } from '@/api/types'
import { confirm, useRowAction } from '@/hooks'

/** Takes back a registration, if the shopper means it. `settled` hears whether it is known to be gone. */
export const useCancelRegistration = (settled: (isGone: boolean) => unknown) =>
  useRowAction(String, async (id: Id) => {
    if (!(await confirm({ title: '提示', content: '确定取消报名吗？' }))) return
    let isGone = false
    try {
      await cancelActivity({ id })
      isGone = true
    } finally {
      await settled(isGone)
    }
  })
