import { showModal } from '@/hooks'
import { router, type Query } from '@/kit/pages'
import { events } from '@/utils/events'

/** For a number that is registered already: the login page beneath offers the SMS code then. */
export function offerLogin(query: Query, content = '该号码已注册是否继续登录?', confirmText?: string): void {
  const confirm = () => {
    events.emit('loginType', 3)
    const { pages } = router
    const place = pages.findLastIndex(({ record }) => record.name === 'UserLogin')
    if (place < 0) void router.replace({ name: 'UserLogin', params: query })
    else router.back(pages.length - 1 - place)
  }
  showModal({ title: '', content, showCancelButton: true, confirm, ...(confirmText && { confirmText }) })
}
