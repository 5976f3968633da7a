import { confirm, useHasLeft } from '@/hooks'
import { router, type Query } from '@/kit/pages'
import { events } from '@/utils/events'

/**
 * Returns a function for phone numbers that are already registered. It asks whether the shopper wants to log in with an
 * SMS code instead.
 */
export function useLoginPrompt() {
  const hasLeft = useHasLeft()
  return async (mobile: string, query: Query, content = '该号码已注册是否继续登录?', confirmText = '确认') => {
    if (hasLeft() || !(await confirm({ title: '', content, confirmText }))) return
    events.emit('loginType', 3)
    returnToLogin(mobile, query)
  }
}

/**
 * Returns to the open login page and fills in the phone number. The page keeps the params that it was opened with. If
 * no login page is open, opens a new one with `query`.
 */
export function returnToLogin(mobile: string, query: Query = {}) {
  const { pages } = router
  const index = pages.findLastIndex(({ record }) => record.name === 'UserLogin')
  if (index < 0) return void router.replace({ name: 'UserLogin', params: query, given: { mobile } })
  pages[index].exposed.value?.takeMobile?.(mobile)
  router.back(pages.length - 1 - index)
}
