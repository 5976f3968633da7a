import { router as pageStack, usePage, useRouter, type Page } from '@/kit/pages'
import { loginTargetFor } from '@/router/gate'
import { useLoginStore } from '@/store/modules/login'
import { minCache } from '@/utils/min-cache'

/**
 * Returns a function for actions that need a member: `if (needLogin()) return`. For a guest, the function opens the
 * login and returns true. After the login, this page opens anew with the member's data, unless the guest has typed
 * something on it. The member has to tap again. With `isKept`, the page stays as it was, which suits a long list with
 * "like" buttons.
 */
export function useLoginGate({ isKept: keepsPage = false } = {}) {
  const login = useLoginStore()
  const page = usePage()
  const router = useRouter()
  return (): boolean => {
    if (login.isLoggedIn) return false
    void router.push(page && !keepsPage ? loginTargetFor(page.route.value) : 'UserLogin')
    return true
  }
}

/**
 * Login that `ensureLoggedIn` has opened, and the page on which it was called. Further actions on that page wait for
 * the same login.
 */
let login: { page: Page; isMember: Promise<boolean> } | undefined

/**
 * Waits for a guest to log in, so that their action can continue without another tap:
 *
 *   if (!(await ensureLoggedIn())) return
 *
 * Returns true for a member, and false if the guest returns without having logged in.
 */
export async function ensureLoggedIn(): Promise<boolean> {
  if (useLoginStore().isLoggedIn) return true
  const page = pageStack.pages.at(-1)!
  // Waits for the login that is already open. Exception: a link may have opened another page over that login. An action
  // on that page opens a login of its own.
  if (login && (page === login.page || page.record.name.startsWith('User'))) return login.isMember
  const isMember = new Promise<boolean>((resolve) => {
    const stopListeners = [
      page.on('show', () => finishWaiting(useLoginStore().isLoggedIn)),
      page.on('unload', () => finishWaiting(false)), // the page was closed, such as after the login of another member
    ]
    function finishWaiting(isMember: boolean) {
      for (const end of stopListeners) end()
      if (login?.page === page) login = undefined
      resolve(isMember)
    }
    // Stops waiting if the login page hasn't opened, such as without a network.
    void pageStack.push('UserLogin').then(() => pageStack.pages.at(-1) === page && finishWaiting(false))
  })
  login = { page, isMember }
  return isMember
}

/**
 * Logs the member out and opens the login page, after a change of the password, the mobile number or the e-mail
 * address. The server itself has ended only the member's other logins. The login page gets the current mobile number,
 * since a login with an old number would register a new member.
 */
export function logOutAndOpenLogin(hasPassword?: boolean) {
  const mobile = minCache.get('mobile')
  useLoginStore().logout()
  const params = { backUrl: 'Mine', redirect: 'Mine' } as const
  void pageStack.replaceAll({ name: 'UserLogin', params, given: { mobile, hasPassword } })
}
