// Handles a login that the server ends while the member uses the app. The app logs the member out and shows the login.
// If the same member logs in again, they go on where they were, with the same pages and data. If another member logs
// in, they see none of these pages and data.
import { shallowRef } from 'vue'
import type { Id } from '@/api/types'
import { announceNetworkReturn } from '@/kit/network'
import { type Page, type PageName, type Route, router } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'
import { refusalHandlers } from '@/utils/failed-tap'
import { minCache, type CacheEntries } from '@/utils/min-cache'
import { sameId } from '@/utils/same-id'
import { updateOwnersOfUnsettledEntries } from '@/utils/current-user'
import { isForMembers, loginTargetFor } from './gate'

/**
 * Data about a login that the server has ended. They are kept until the next login, even if the phone reloads the app.
 */
interface ExpiredLogin {
  /** Id of the member. Missing if the services have sent only the mobile number so far. */
  memberId?: Id
  /** Mobile number of the member. Missing if the services have sent only the id. */
  mobile?: string
  /** Cache entries that the logout has changed or removed: the key, the old value, and the value after the logout. */
  taken: [key: string, value: unknown, left: unknown][]
  /** Pages that were open, or about to open, as returned by `pageKeyOf`. */
  pages: string[]
}

/** Cache entries that belong to the login itself. They aren't kept in `taken`, since the next login has its own. */
const loginEntries = ['ut', 'JSESSIONID', 'memberId', 'mobile', 'unionLoginId', 'loginAPiInfo']
const storageKey = 'interrupted'

function readExpiredLogin(): ExpiredLogin | undefined {
  try {
    return JSON.parse(sessionStorage.getItem(storageKey) ?? '') as ExpiredLogin
  } catch {
    // Returns `undefined` if the entry is missing, or if the browser blocks its storage.
  }
}
const expiredLogin = shallowRef(readExpiredLogin())

function saveExpiredLogin(now?: ExpiredLogin) {
  expiredLogin.value = now
  try {
    if (now) sessionStorage.setItem(storageKey, JSON.stringify(now))
    else sessionStorage.removeItem(storageKey)
  } catch (error) {
    console.error('ended login', error) // the data are still in the variable `expiredLogin`, until the next reload
  }
}

/**
 * Whether the server has ended a login, and no new one is complete yet. The phone then still counts as used by the same
 * member.
 */
export const awaitsNewLogin = () => !!expiredLogin.value

/**
 * Whether the shopper who is now logged in is the member whose login has ended. Compares their ids or, if an id is
 * missing, their whole mobile numbers.
 */
function isSameMember({ memberId, mobile }: ExpiredLogin): boolean {
  const id = minCache.get('memberId')
  return memberId && id ? sameId(memberId, id) : !!mobile && String(mobile) === minCache.get('mobile')
}
/**
 * Whether the server has ended a login, and the same member isn't known to be back yet. After a new login, this may
 * take until the member's record has loaded.
 */
export const awaitsSameMember = () => !!expiredLogin.value && !isSameMember(expiredLogin.value)

type PageReference = Pick<Route, 'name' | 'query'>
/**
 * Returns a page's name and query as a text, for comparisons. `redirect` is left out, since it changes on the way to
 * the login.
 */
const pageKeyOf = ({ name, query }: PageReference) => JSON.stringify([name, { ...query, redirect: undefined }])
const toJson = (value: unknown) => JSON.stringify(value ?? null)

function logOutKeepingData() {
  if (!minCache.get('ut')) return // nobody is logged in
  updateOwnersOfUnsettledEntries()
  const entries = minCache.all()
  useLoginStore().logout()
  if (entries.store) minCache.set('store', entries.store) // the shopper stays in the chosen store
  const left = minCache.all()
  saveExpiredLogin({
    memberId: entries.memberId,
    mobile: entries.mobile,
    taken: Object.entries(entries)
      .filter(([key, value]) => !loginEntries.includes(key) && left[key] !== value)
      .map(([key, value]) => [key, value, left[key]]),
    pages: router.pages.map(({ route }) => pageKeyOf(route.value)),
  })
}

/**
 * Logs the member out at their own wish. Nothing is kept for their next login, even if the server had already ended
 * this one.
 */
export function logOutForGood(): void {
  updateOwnersOfUnsettledEntries()
  useLoginStore().logout()
  saveExpiredLogin()
}

/**
 * Keeps data for the member whose login has ended, such as a change that couldn't be sent. After their next login, the
 * data are in the cache.
 */
export function keepForNextLogin<Key extends keyof CacheEntries>(
  key: Key,
  change: (saved?: CacheEntries[Key]) => CacheEntries[Key],
): void {
  const { value: entry } = expiredLogin
  if (!entry) return
  const saved = entry.taken.find(([own]) => own === key)?.[1] as CacheEntries[Key] | undefined
  saveExpiredLogin({ ...entry, taken: [...entry.taken.filter(([own]) => own !== key), [key, change(saved), null]] })
}

/** Notes a page that was about to open when the login ended. Only the same member is led there after the next login. */
export function rememberPageForNextLogin(page: Route) {
  const { value: entry } = expiredLogin
  if (entry) saveExpiredLogin({ ...entry, pages: [...entry.pages, pageKeyOf(page)] })
}

/**
 * Token of the ended login for which the login page has already opened. Other requests with this token fail, too, but
 * need no second login page.
 */
let latestExpired: unknown

/**
 * Handles a response which says that the server doesn't accept the request's login. Logs the member out, and opens the
 * login over the current page. Exceptions:
 * - The tab "我的" stays open and shows what guests see. The login page stays open, too.
 * - If a page is about to open, its check (`guard`) asks for the login, and then leads back to that page.
 * - After a request that the app has sent by itself (`isAside`), the current page stays open.
 * - On a page that is open to everybody, a guest gets to the login only if a tap has sent the request.
 */
export function handleExpiredLogin(refusal: object, login?: unknown, isAside?: boolean, requestPage?: unknown): void {
  // Ignores late responses to requests of an earlier login, or of a guest who has left the page.
  const current = minCache.get('ut')
  if (login !== current && (current || login === latestExpired)) return
  const page = router.pages.at(-1)
  if (!login && requestPage && requestPage !== page) return
  logOutKeepingData()
  if (!page || ['Mine', 'UserLogin'].includes(page.record.name) || router.isOpening) return
  // Keeps the current page, since the shopper doesn't wait for this response. A members' page that isn't built yet
  // doesn't stay, since it would find no data of its member.
  if (isAside && (page.exposed.value || !isForMembers(page))) return
  const openLogin = () => void router.push(loginTargetFor(page.route.value))
  if (!login && !isForMembers(page))
    return void refusalHandlers.set(refusal, () => router.pages.at(-1) === page && openLogin())
  latestExpired = login
  openLogin()
}

/** Returns the members' pages directly beneath the login. A shopper who doesn't log in skips them on the way back. */
function membersPages() {
  const beneath = router.pages.slice(0, -1)
  return beneath.slice(beneath.findLastIndex((page) => !isForMembers(page)) + 1)
}
export const hasUnsavedMemberInput = () => membersPages().some(({ hasUnsavedInput }) => hasUnsavedInput.value)
export function discardMemberInput() {
  for (const { hasUnsavedInput } of membersPages()) hasUnsavedInput.value = false
}

/** Pages of the login and the registration. They close after the login, so that steps back don't lead there. */
const loginPages = /^User(Login|Verification|Registration|OtherRegistration|Bind|Password|Auth|SetSuccess)/
/** Login pages on which members also change their password. */
const passwordPages = /^User(Password|Auth)/

/**
 * Returns the page that needed the login, as named by `redirect`. Some login pages don't pass `redirect` on, so those
 * beneath are checked as well.
 */
function findRequestedPage(belongsToLogin: (reference: PageReference) => boolean): PageReference | undefined {
  const loginRoutes = router.pages.map(({ route }) => route.value).filter(belongsToLogin)
  for (const { query } of loginRoutes.reverse()) {
    const { redirect: name, ...params } = query
    if (name && !belongsToLogin({ name, query: params })) return { name, query: params }
  }
}

/**
 * Leads the shopper on after a login on `page`. They get to the page that needed the login, or back to where they were.
 * If another member has logged in, all pages of the previous member close.
 */
export function continueAfterLogin(page?: Page): void {
  const isAnother = awaitsSameMember()
  const { memberId, taken, pages } = expiredLogin.value ?? { taken: [], pages: [] }
  const wasOpenBefore = (reference: PageReference) => pages.includes(pageKeyOf(reference))
  const belongsToLogin = (reference: PageReference) =>
    loginPages.test(reference.name) && !(passwordPages.test(reference.name) && wasOpenBefore(reference))
  const isLoginPage = ({ route }: Page) => belongsToLogin(route.value)
  const requested = findRequestedPage(belongsToLogin)
  const isRequestedPage = ({ route }: Page) => !!requested && pageKeyOf(route.value) === pageKeyOf(requested)
  const own = router.pages.findLast(isRequestedPage)?.route.value ?? requested
  const destination = own ?? router.pages.findLast((beneath) => !isLoginPage(beneath))!.route.value
  saveExpiredLogin()
  if (isAnother) router.closeBeneath(() => true)
  else {
    if (memberId) minCache.set('memberId', memberId)
    for (const [key, value, left] of taken)
      if (toJson(minCache.get(key as 'ut')) === toJson(left)) minCache.set(key as 'ut', value as never)
    void announceNetworkReturn() // repeats the requests that failed with the old login, as after a lost connection
  }

  // Stays on another page that the shopper has opened in the meantime.
  if (!page?.isTop.value && !isLoginPage(router.pages.at(-1)!)) return
  const toTarget = ({ name, query }: PageReference) => ({ name: name as PageName, params: query })
  if (isAnother)
    return void (wasOpenBefore(destination) ? router.pushTab('Index') : router.replaceAll(toTarget(destination)))

  /**
   * Whether an open page can be shown again as it is. Any other page loads again, since a guest has opened it, and the
   * member may see other data there.
   */
  const canStayAsItIs = (beneath: Page) => beneath.hasUnsavedInput.value || wasOpenBefore(beneath.route.value)
  router.closeBeneath((beneath) => isLoginPage(beneath) || (isRequestedPage(beneath) && !canStayAsItIs(beneath)))
  const below = router.pages.at(-2)
  if (requested && !(below && isRequestedPage(below))) void router.replace(toTarget(destination))
  else router.back()
}
