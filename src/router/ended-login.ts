// Handles a login that the server ends while the member uses the app. The app logs the member out and shows the login.
// If the same member logs in again, they go on where they were, with the same pages and data. Any other member sees
// nothing of theirs.
import { shallowRef } from 'vue'
import type { Id } from '@/api/types'
import { announceNetworkReturn } from '@/kit/network'
import { type Page, type PageName, type Route, router } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'
import { retriesOfRefusals } from '@/utils/failed-tap'
import { minCache, type CacheEntries } from '@/utils/min-cache'
import { sameId } from '@/utils/same-id'
import { signUnsettledEntries } from '@/utils/sender'
import { isForMembers, toLogin } from './gate'

/**
 * Data about a login that the server has ended. They are kept until the next login, even if the phone reloads the app.
 */
interface Interrupted {
  /** Id of the member. Some services send only the mobile number, or send the id late. */
  memberId?: Id
  /** Mobile number of the member. Some services send only the id. */
  mobile?: string
  /** Cache entries that the logout has changed or removed: the key, the old value, and the value after the logout. */
  taken: [key: string, value: unknown, left: unknown][]
  /** Pages that were open, or about to open, in the form of `nameOf`. */
  pages: string[]
}

/** Cache entries that belong to the login itself. They aren't kept in `taken`, since the next login has its own. */
const ofLogin = ['ut', 'JSESSIONID', 'memberId', 'mobile', 'unionLoginId', 'loginAPiInfo']
const entry = 'interrupted'

function readEntry(): Interrupted | undefined {
  try {
    return JSON.parse(sessionStorage.getItem(entry) ?? '') as Interrupted
  } catch {
    // The entry is missing, or the browser blocks its storage.
  }
}
const interrupted = shallowRef(readEntry())

function setInterrupted(now?: Interrupted) {
  interrupted.value = now
  try {
    if (now) sessionStorage.setItem(entry, JSON.stringify(now))
    else sessionStorage.removeItem(entry)
  } catch (error) {
    console.error('ended login', error) // kept in memory until the next reload
  }
}

/**
 * Whether the server has ended a login, and the app still keeps the member's data for their return. Ends when a new
 * login is complete, or when the member logs out. Until then, the phone counts as used by the same member.
 */
export const isInterrupted = () => !!interrupted.value

/**
 * Whether the shopper who is now logged in is the member whose login has ended. Compares their ids or, if an id is
 * missing, their whole mobile numbers.
 */
function isBack({ memberId, mobile }: Interrupted): boolean {
  const id = minCache.get('memberId')
  return memberId && id ? sameId(memberId, id) : !!mobile && String(mobile) === minCache.get('mobile')
}
/**
 * Whether the server has ended a login, and the shopper isn't known to be the same member. The member's record may
 * still be loading, and may then show that they are.
 */
export const awaitsMember = () => !!interrupted.value && !isBack(interrupted.value)

type PageReference = Pick<Route, 'name' | 'query'>
/**
 * Returns a page's name and query as a text, for comparisons. `redirect` is left out, since it changes on the way to
 * the login.
 */
const nameOf = ({ name, query }: PageReference) => JSON.stringify([name, { ...query, redirect: undefined }])
const textOf = (value: unknown) => JSON.stringify(value ?? null)

function endLogin() {
  if (!minCache.get('ut')) return // nobody is logged in
  signUnsettledEntries()
  const entries = minCache.all()
  useLoginStore().logout()
  if (entries.store) minCache.set('store', entries.store) // the shopper stays in the chosen store
  const left = minCache.all()
  setInterrupted({
    memberId: entries.memberId,
    mobile: entries.mobile,
    taken: Object.entries(entries)
      .filter(([key, value]) => !ofLogin.includes(key) && left[key] !== value)
      .map(([key, value]) => [key, value, left[key]]),
    pages: router.pages.map(({ route }) => nameOf(route.value)),
  })
}

/**
 * Logs the member out at their own wish. Nothing is kept for their next login, even if the server had already ended
 * this one.
 */
export function forgetMember(): void {
  signUnsettledEntries()
  useLoginStore().logout()
  setInterrupted()
}

/**
 * Keeps data for the member whose login has ended, such as a change that couldn't be sent. After their next login, the
 * data are in the cache.
 */
export function keepForNextLogin<Key extends keyof CacheEntries>(
  key: Key,
  change: (saved?: CacheEntries[Key]) => CacheEntries[Key],
): void {
  const { value: entry } = interrupted
  if (!entry) return
  const saved = entry.taken.find(([own]) => own === key)?.[1] as CacheEntries[Key] | undefined
  setInterrupted({ ...entry, taken: [...entry.taken.filter(([own]) => own !== key), [key, change(saved), null]] })
}

/** Notes a page that was about to open when the login ended. Only the same member is led there after the next login. */
export function rememberPageForNextLogin(page: Route) {
  const { value: entry } = interrupted
  if (entry) setInterrupted({ ...entry, pages: [...entry.pages, nameOf(page)] })
}

/**
 * Ended login for which the login page has already opened. Other requests with this login fail, too, but need no second
 * login page.
 */
let latestExpired: unknown

/**
 * Handles a response which says that the server doesn't accept the request's login. Logs the member out, and opens the
 * login over the current page. Exceptions:
 * - The mine tab stays open and shows what guests see. The login page stays open, too.
 * - If a page is about to open, its gate asks for the login, and then leads back to that page.
 * - After a request that the app has sent by itself (`isAside`), the current page stays open.
 * - On a page that is open to everybody, a guest gets to the login only by a tap.
 */
export function handleExpiredLogin(refusal: object, login?: unknown, isAside?: boolean, requestPage?: unknown): void {
  // Ignores late responses: those to an earlier login, and those to a guest who has left the page.
  const current = minCache.get('ut')
  if (login !== current && (current || login === latestExpired)) return
  const page = router.pages.at(-1)
  if (!login && requestPage && requestPage !== page) return
  endLogin()
  if (!page || ['Mine', 'UserLogin'].includes(page.record.name) || router.isOpening) return
  // The shopper doesn't wait for this response, so the current page stays. The exception is a members' page that isn't
  // built yet, since it would find no data of its member.
  if (isAside && (page.exposed.value || !isForMembers(page))) return
  const lead = () => void router.push(toLogin(page.route.value))
  if (!login && !isForMembers(page))
    return void retriesOfRefusals.set(refusal, () => router.pages.at(-1) === page && lead())
  latestExpired = login
  lead()
}

/** Returns the members' pages directly beneath the login. A shopper who doesn't log in skips them on the way back. */
function membersPages() {
  const beneath = router.pages.slice(0, -1)
  return beneath.slice(beneath.findLastIndex((page) => !isForMembers(page)) + 1)
}
export const hasTypedAsMember = () => membersPages().some(({ isFilled }) => isFilled.value)
export function giveUpTyped() {
  for (const { isFilled } of membersPages()) isFilled.value = false
}

/** Pages of the login and the registration. They close after the login, so that steps back don't lead there. */
const loginPages = /^User(Login|Verification|Registration|OtherRegistration|Bind|Password|Auth|SetSuccess)/
/** Login pages on which members also change their password. */
const passwordPages = /^User(Password|Auth)/

/**
 * Returns the page that needed the login, as named by `redirect`. Some login pages don't pass `redirect` on, so those
 * beneath are checked as well.
 */
function wantedPage(isOfLogin: (place: PageReference) => boolean): PageReference | undefined {
  const loginRoutes = router.pages.map(({ route }) => route.value).filter(isOfLogin)
  for (const { query } of loginRoutes.reverse()) {
    const { redirect: name, ...params } = query
    if (name && !isOfLogin({ name, query: params })) return { name, query: params }
  }
}

/**
 * Leads the shopper on after a login on `page`. They get to the page that needed the login, or back to where they were.
 * If another member has logged in, all pages of the previous member close.
 */
export function goOnAfterLogin(page?: Page): void {
  const isAnother = awaitsMember()
  const { memberId, taken, pages } = interrupted.value ?? { taken: [], pages: [] }
  const isLeft = (reference: PageReference) => pages.includes(nameOf(reference))
  const isOfLogin = (reference: PageReference) =>
    loginPages.test(reference.name) && !(passwordPages.test(reference.name) && isLeft(reference))
  const isLoginPage = ({ route }: Page) => isOfLogin(route.value)
  const wanted = wantedPage(isOfLogin)
  const isWanted = ({ route }: Page) => !!wanted && nameOf(route.value) === nameOf(wanted)
  const own = router.pages.findLast(isWanted)?.route.value ?? wanted
  const destination = own ?? router.pages.findLast((beneath) => !isLoginPage(beneath))!.route.value
  setInterrupted()
  if (isAnother) router.closeBeneath(() => true)
  else {
    if (memberId) minCache.set('memberId', memberId)
    for (const [key, value, left] of taken)
      if (textOf(minCache.get(key as 'ut')) === textOf(left)) minCache.set(key as 'ut', value as never)
    void announceNetworkReturn() // repeats the requests that failed with the old login, as after a lost connection
  }

  // The shopper has opened another page in the meantime, and stays there.
  if (!page?.isTop.value && !isLoginPage(router.pages.at(-1)!)) return
  const targetOf = ({ name, query }: PageReference) => ({ name: name as PageName, params: query })
  if (isAnother) return void (isLeft(destination) ? router.pushTab('Index') : router.replaceAll(targetOf(destination)))

  /**
   * Whether an open page can be shown again as it is. This is so if the member had it open before, or if a guest has
   * typed there. Any other page that a guest has opened is loaded again, as the member sees it.
   */
  const waits = (beneath: Page) => beneath.isFilled.value || isLeft(beneath.route.value)
  router.closeBeneath((beneath) => isLoginPage(beneath) || (isWanted(beneath) && !waits(beneath)))
  const below = router.pages.at(-2)
  if (wanted && !(below && isWanted(below))) void router.replace(targetOf(destination))
  else router.back()
}
