import { confirm } from '@/hooks'
import { router, type Query } from '@/kit/pages'
import { events } from '@/utils/events'

/** For a number that is registered already: the login page beneath takes it over and offers the SMS code. */
export async function offerLogin(
  mobile: string,
  query: Query,
  content = '该号码已注册是否继续登录?',
  confirmText = '确认',
): Promise<void> {
  if (!(await confirm({ title: '', content, confirmText }))) return
  events.emit('loginType', 3)
  const { pages } = router
  const place = pages.findLastIndex(({ record }) => record.name === 'UserLogin')
  if (place < 0) return router.replace({ name: 'UserLogin', params: query, given: { mobile } })
  pages[place].exposed.value?.takeMobile?.(mobile)
  router.back(pages.length - 1 - place)
}
