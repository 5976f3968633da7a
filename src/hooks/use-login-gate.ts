import { router as pageStack, usePage, useRouter, type Page } from '@/kit/pages'
import { toLogin } from '@/router/gate'
import { useLoginStore } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'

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

/** The shopper is at the login, for all that they have tapped on this page. */
let login: { page: Page; isMember: Promise<boolean> } | undefined

/**
 * For what goes on by itself after a guest's login: `if (!(await asMember())) return`. False when they come back as the
 * guest that they were.
 */
export async function asMember(): Promise<boolean> {
  if (useLoginStore().isLoggedIn) return true
  const page = pageStack.pages.at(-1)!
  // Over the login a link may have opened other goods.
  if (login && (page === login.page || page.record.name.startsWith('User'))) return login.isMember
  const isMember = new Promise<boolean>((resolve) => {
    const ends = [
      page.on('show', () => answer(useLoginStore().isLoggedIn)),
      page.on('unload', () => answer(false)), // whoever has logged in may be somebody else
    ]
    function answer(isMember: boolean) {
      for (const end of ends) end()
      if (login?.page === page) login = undefined
      resolve(isMember)
    }
    // Without a network it may not open.
    void pageStack.push('UserLogin').then(() => pageStack.pages.at(-1) === page && answer(false))
  })
  login = { page, isMember }
  return isMember
}

/** After a change that ends the login, as of the password: with the number of now, since another would make another member. */
export function logInAgain(hasPassword?: boolean) {
  const mobile = minCache.get('mobile')
  useLoginStore().logout()
  const params = { backUrl: 'Mine', redirect: 'Mine' } as const
  void pageStack.replaceAll({ name: 'UserLogin', params, given: { mobile, hasPassword } })
}
