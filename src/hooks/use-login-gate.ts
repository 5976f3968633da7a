import { router as pageStack, usePage, useRouter } from '@/kit/pages'
import { toLogin } from '@/router/gate'
import { useLoginStore } from '@/store/modules/login'

/**
 * For what only members can do: `if (needLogin()) return`. A guest comes to the login and from there back to this page,
 * which opens anew, as the member sees it; with `isKept` it waits as it was left, as for a like amid a long list.
 */
export function useLoginGate({ isKept = false } = {}) {
  const login = useLoginStore()
  const page = usePage()
  const router = useRouter()
  return (): boolean => {
    if (login.isLoggedIn) return false
    void router.push(page && !isKept ? toLogin(page.route.value) : 'UserLogin')
    return true
  }
}

/** After a change that ends the login, as of the password. */
export function logInAgain() {
  useLoginStore().logout()
  void pageStack.replaceAll({ name: 'UserLogin', params: { backUrl: 'Mine', redirect: 'Mine' } })
}
