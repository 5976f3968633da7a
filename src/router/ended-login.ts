import { shallowRef } from 'vue'
import type { Id } from '@/api/types'
import { heedReturn } from '@/kit/network'
import { type Page, type PageName, type Route, router } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'
import { waysOn } from '@/utils/failed-tap'
import { minCache, type CacheEntries } from '@/utils/min-cache'
import { sameId } from '@/utils/same-id'
import { signNotes } from '@/utils/sender'
import { isForMembers, toLogin } from './gate'

/**
 * All that is decided about a login that the server ends: its member logs in again and goes on where they were, also if
 * the phone has reloaded the app meanwhile, and nobody else meets anything of theirs.
 */
interface Interrupted {
  /** Some services tell one of them alone, or late. */
  memberId?: Id
  mobile?: string
  /** What logging out took from the cache: the key, the value, and what is left of it. */
  taken: [key: string, value: unknown, left: unknown][]
  /** The pages that were open or being opened. */
  pages: string[]
}

/** Of the login itself: the next one brings its own. */
const ofLogin = ['ut', 'JSESSIONID', 'memberId', 'mobile', 'unionLoginId', 'loginAPiInfo']
const entry = 'interrupted'

function readEntry(): Interrupted | undefined {
  try {
    return JSON.parse(sessionStorage.getItem(entry) ?? '') as Interrupted
  } catch {
    // There is none, or the browser keeps nothing.
  }
}
const interrupted = shallowRef(readEntry())

function setInterrupted(now?: Interrupted) {
  interrupted.value = now
  try {
    if (now) sessionStorage.setItem(entry, JSON.stringify(now))
    else sessionStorage.removeItem(entry)
  } catch (error) {
    console.error('ended login', error) // it lasts until the next reload
  }
}

/** Nobody has logged in since a login has ended: it is still its member who holds the phone. */
export const isInterrupted = () => !!interrupted.value

/** Whether it is the same member: by the id, or by the whole number as long as only that is known. */
function isBack({ memberId, mobile }: Interrupted): boolean {
  const id = minCache.get('memberId')
  return memberId && id ? sameId(memberId, id) : !!mobile && String(mobile) === minCache.get('mobile')
}
/** Only the service can still tell whether who has just logged in is that member. */
export const awaitsMember = () => !!interrupted.value && !isBack(interrupted.value)

type Place = Pick<Route, 'name' | 'query'>
/** On the way to the login its own `redirect` takes the place of theirs. */
const nameOf = ({ name, query }: Place) => JSON.stringify([name, { ...query, redirect: undefined }])
const textOf = (value: unknown) => JSON.stringify(value ?? null)

function endLogin() {
  if (!minCache.get('ut')) return // a guest's pages stay as they are
  signNotes()
  const held = minCache.all()
  useLoginStore().logout()
  if (held.store) minCache.set('store', held.store) // they still shop there
  const left = minCache.all()
  setInterrupted({
    memberId: held.memberId,
    mobile: held.mobile,
    taken: Object.entries(held)
      .filter(([key, value]) => !ofLogin.includes(key) && left[key] !== value)
      .map(([key, value]) => [key, value, left[key]]),
    pages: router.pages.map(({ route }) => nameOf(route.value)),
  })
}

/** Who leaves by choice leaves nothing behind, also where the server had ended the login already. */
export function forgetMember(): void {
  signNotes()
  useLoginStore().logout()
  setInterrupted()
}

/** What the ended login has held up: its member finds it in the cache after the next one. */
export function holdUp<Key extends keyof CacheEntries>(
  key: Key,
  change: (held?: CacheEntries[Key]) => CacheEntries[Key],
): void {
  const { value: entry } = interrupted
  if (!entry) return
  const held = entry.taken.find(([own]) => own === key)?.[1] as CacheEntries[Key] | undefined
  setInterrupted({ ...entry, taken: [...entry.taken.filter(([own]) => own !== key), [key, change(held), null]] })
}

/** The login has ended while the page was being opened. */
export function noteLeft(page: Route) {
  const { value: entry } = interrupted
  if (entry) setInterrupted({ ...entry, pages: [...entry.pages, nameOf(page)] })
}

/** The shopper has been led to the login for it: what else was asked with it has nothing to add. */
let told: unknown

/**
 * The server doesn't know the login with which something was asked. The mine tab shows a guest by itself; over every other
 * page the login opens. While a page is being opened, its gate asks for the login, and knows the way back to that page.
 *
 * What the app asks by itself never leads a guest to the login: only a tap that was refused does.
 */
export function heedEndedLogin(refusal: object, login?: unknown, isAside?: boolean, askedOn?: unknown): void {
  // A late answer to a guest, who may have left its page, or to a login before this one.
  const current = minCache.get('ut')
  if (login !== current && (current || login === told)) return
  const page = router.pages.at(-1)
  if (!login && askedOn && askedOn !== page) return
  endLogin()
  if (!page || ['Mine', 'UserLogin'].includes(page.record.name) || router.isOpening) return
  // Nobody has asked for it, and the page stays; but one that has yet to be built would find nothing of its member.
  if (isAside && (page.exposed.value || !isForMembers(page))) return
  const lead = () => void router.push(toLogin(page.route.value))
  if (!login && !isForMembers(page)) return void waysOn.set(refusal, () => router.pages.at(-1) === page && lead())
  told = login
  lead()
}

/** Whoever doesn't log in comes back past these. */
function membersPages() {
  const beneath = router.pages.slice(0, -1)
  return beneath.slice(beneath.findLastIndex((page) => !isForMembers(page)) + 1)
}
export const hasTypedAsMember = () => membersPages().some(({ isFilled }) => isFilled.value)
export function giveUpTyped() {
  for (const { isFilled } of membersPages()) isFilled.value = false
}

/** Once the shopper is logged in, no way leads back to these. */
const loginPages = /^User(Login|Verification|Registration|OtherRegistration|Bind|Password|Auth|SetSuccess)/
/** There a member changes a password, too. */
const passwordPages = /^User(Password|Auth)/

/** What the login was asked for. Not every page on the way hands it on, but the login page beneath still knows it. */
function wantedPage(isOfLogin: (place: Place) => boolean): Place | undefined {
  const asked = router.pages.map(({ route }) => route.value).filter(isOfLogin)
  for (const { query } of asked.reverse()) {
    const { redirect: name, ...params } = query
    if (name && !isOfLogin({ name, query: params })) return { name, query: params }
  }
}

/** Somebody has logged in on this page: from there they go on. */
export function goOnAfterLogin(page?: Page): void {
  const isAnother = awaitsMember()
  const { memberId, taken, pages } = interrupted.value ?? { taken: [], pages: [] }
  const isLeft = (place: Place) => pages.includes(nameOf(place))
  const isOfLogin = (place: Place) => loginPages.test(place.name) && !(passwordPages.test(place.name) && isLeft(place))
  const isLoginPage = ({ route }: Page) => isOfLogin(route.value)
  const wanted = wantedPage(isOfLogin)
  const isWanted = ({ route }: Page) => !!wanted && nameOf(route.value) === nameOf(wanted)
  const own = router.pages.findLast(isWanted)?.route.value ?? wanted
  const place = own ?? router.pages.findLast((beneath) => !isLoginPage(beneath))!.route.value
  setInterrupted()
  if (isAnother) router.closeBeneath(() => true)
  else {
    if (memberId) minCache.set('memberId', memberId)
    for (const [key, value, left] of taken)
      if (textOf(minCache.get(key as 'ut')) === textOf(left)) minCache.set(key as 'ut', value as never)
    void heedReturn() // what was refused to the old login is asked for again
  }

  // A shopper who has gone elsewhere meanwhile stays there.
  if (!page?.isTop.value && !isLoginPage(router.pages.at(-1)!)) return
  const targetOf = ({ name, query }: Place) => ({ name: name as PageName, params: query })
  if (isAnother) return void (isLeft(place) ? router.pushTab('Index') : router.replaceAll(targetOf(place)))

  /** What a guest has left opens anew, as the member sees it, unless they have typed there. */
  const waits = (beneath: Page) => beneath.isFilled.value || isLeft(beneath.route.value)
  router.closeBeneath((beneath) => isLoginPage(beneath) || (isWanted(beneath) && !waits(beneath)))
  const below = router.pages.at(-2)
  if (wanted && !(below && isWanted(below))) void router.replace(targetOf(place))
  else router.back()
}
