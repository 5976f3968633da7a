import { nextTick, shallowReactive, shallowRef, watch } from 'vue'
import { hideLoading, showToast } from '../feedback'
import { encodeQuery, splitAddress, type Query } from './address'
import { addressesBeneath, currentAddress, followStack } from './history'
import { noteNewSight } from './late-taps'
import {
  createPage,
  type Page,
  type PageGiven,
  type PageName,
  type PageParams,
  type PageRecord,
  type Route,
} from './page'

/** Whatever is written where a page reads text arrives as text; what isn't known is left out. */
type Sent<Params> = {
  [Field in keyof Params]: Params[Field] | null | undefined | (string extends Params[Field] ? number | boolean : never)
}

/** They become the opened page's query. */
type OwnParams<Name> = Name extends keyof PageParams
  ? {} extends PageParams[Name]
    ? { params?: Sent<PageParams[Name]> }
    : { params: Sent<PageParams[Name]> }
  : { params?: undefined }

export type Target<Name extends PageName = PageName> = {
  name?: Name
  path?: string
  /** Handed over in memory: secrets, and what the tapped tile already knows. Every page must also work without. */
  given?: Name extends keyof PageGiven ? PageGiven[Name] : undefined
  /** Length of the opening slide in ms; 0 opens at once. */
  animationDuration?: number
} & OwnParams<Name>

/** Where to go. A name alone is enough for a page that can do without params. */
export type Destination<Name extends PageName> =
  | Target<Name>
  | ({} extends OwnParams<Name> ? Name : never)
  | `/${string}`

type MaybePromise<T> = T | Promise<T>
interface RouterOptions {
  /** The pages that the app may start with. */
  records: readonly PageRecord[]
  /** All others: fetched when the first of them is wanted, or when the app has nothing to do. */
  moreRecords: () => Promise<readonly PageRecord[]>
  /** Name of the tab page that lies beneath everything and answers unknown addresses. */
  home: string
  /** What of the given params becomes the query. */
  cleanParams: (params: Query) => Query
  /** Answers with another target to lead elsewhere. It is asked again for that one. */
  guard: (to: Route, record: PageRecord) => MaybePromise<Target | void>
  /** Whether the shopper can come back to the page; else the way leads past it. */
  isOpen: (page: Page) => boolean
  after: (to: Route, from: Route) => void
}

interface Place {
  record: PageRecord
  route: Route
  given: Query
  duration: number
}
type Opening = 'push' | 'replace' | 'tab' | 'reset'

export const slideTime = 180
const nowhere: Route = { name: '', path: '', aliasPath: '', fullPath: '', query: {} }

const byName = new Map<string, PageRecord>()
const byPath = new Map<string, PageRecord>()
let options: RouterOptions
let settle = () => {}
/** Raised by every navigation, so that an older one that still waits for its guard gives up. */
let ticket = 0
let isGuarding = false

const stack = shallowRef<readonly Page[]>([])
const tabs = new Map<string, Page>()
/** Every page that is drawn or kept, in the order of opening: moving one in the document would lose its scroll offset. */
export const livingPages = shallowReactive(new Set<Page>())

const topPage = () => stack.value.at(-1)
export const isOpen = (page: Page) => options.isOpen(page)

function addRecords(records: readonly PageRecord[]) {
  for (const record of records) {
    if (!byName.has(record.name)) byName.set(record.name, record)
    if (!byPath.has(record.path)) byPath.set(record.path, record)
  }
  for (const record of records) if (!byPath.has(record.aliasPath)) byPath.set(record.aliasPath, record)
}

let rest: Promise<void> | undefined
let isComplete = false
function completeRecords(): Promise<void> {
  rest ??= options.moreRecords().then(
    (records) => {
      addRecords(records)
      isComplete = true
    },
    (error) => {
      rest = undefined // the next page that is wanted asks again
      throw error
    },
  )
  return rest
}

export async function allRecords(): Promise<PageRecord[]> {
  if (!isComplete) await completeRecords()
  return [...byName.values()]
}

/** Nothing for a page that isn't known yet. */
export const titleOf = (name: string) => byName.get(name)?.title

const then = <T, R>(value: MaybePromise<T>, next: (value: T) => MaybePromise<R>): MaybePromise<R> =>
  value instanceof Promise ? value.then(next) : next(value)

/** A text that begins with a slash is a path, any other a name. */
const targetOf = (target: Target | string): Target =>
  typeof target !== 'string' ? target : target.startsWith('/') ? { path: target } : { name: target as PageName }

function locate(wanted: Target | string): MaybePromise<Place> {
  const target = targetOf(wanted)
  const { path, query } = splitAddress(target.path ?? '')
  const find = () => (target.name ? byName.get(target.name) : byPath.get(path))
  const place = () => placeOf(find(), query, target)
  return find() || isComplete ? place() : completeRecords().then(place)
}

function placeOf(
  record = byName.get(options.home)!,
  query: Query,
  { params = {}, given = {}, animationDuration = slideTime }: Target = {},
): Place {
  const text = encodeQuery(options.cleanParams({ ...query, ...params }))
  const aliasPath = byPath.get(record.aliasPath) === record ? record.aliasPath : record.path
  return {
    record,
    route: {
      name: record.name,
      path: record.path,
      aliasPath,
      fullPath: text ? `${aliasPath}?${text}` : aliasPath,
      // Read back from the address, so that a reload gives the page the same values.
      query: splitAddress(`?${text}`).query,
    },
    given,
    duration: animationDuration,
  }
}

/** Stays within the tap when there is nothing to wait for. */
function passGuard(target: Target | string, redirects = 10): MaybePromise<Place> {
  return then(locate(target), (place) =>
    then(redirects ? options.guard(place.route, place.record) : undefined, (other) =>
      other ? passGuard(other, redirects - 1) : place,
    ),
  )
}

async function open(opening: Opening, target: Target | string): Promise<void> {
  const mine = ++ticket
  const passed = passGuard(target)
  isGuarding = passed instanceof Promise
  if (!(passed instanceof Promise)) return enter(opening, passed)
  const place = await passed.catch((error) => console.error('router', error))
  if (mine !== ticket) return
  isGuarding = false
  if (place) return enter(opening, place)
  // The table of pages could not be fetched.
  showToast({ title: '网络不给力，请稍后再试' })
  if (!stack.value.length) await open(opening, options.home)
}

function enter(opening: Opening, { record, route, given, duration }: Place) {
  const isRoot = record.isTab || record.isEntry
  const page = (record.isTab && tabs.get(record.name)) || createPage(record, route, given)
  page.route.value = route
  livingPages.add(page)
  if (record.isTab) tabs.set(record.name, page)
  if (isRoot) return change([page], 0)

  const beneath = {
    push: stack.value.length ? stack.value : pagesBefore(),
    replace: stack.value.slice(0, -1),
    tab: [],
    reset: [],
  }[opening]
  change([...(beneath.length ? beneath : [waitingPage()]), page], opening === 'push' ? duration : 0)
}

/** Nothing of it is built until the shopper comes to it. Without an address it is the home page. */
function waitingPage(address = ''): Page {
  const { path, query } = splitAddress(address)
  const { record, route } = placeOf(byPath.get(path), query)
  const page = tabs.get(record.name) ?? createPage(record, route)
  if (record.isTab) tabs.set(record.name, page)
  livingPages.add(page)
  return page
}

/** An iPhone that was short of memory reloads the page on top alone: the way that led there is still the way back. */
const pagesBefore = () => [...new Set(addressesBeneath().map(waitingPage))]

function change(next: readonly Page[], duration: number) {
  const from = topPage()
  const closed = stack.value.filter((page) => !next.includes(page) && tabs.get(page.record.name) !== page)
  const to = next.at(-1)!
  for (const page of closed) page.isLeft = true
  const isBack = !!from && closed.includes(from) && stack.value.includes(to)
  stack.value = next
  if (from !== to) {
    noteNewSight()
    motion = { page: isBack ? from : to, isBack, duration: from ? duration : 0 }
    if (from) from.stage.value = closed.includes(from) ? 'closing' : 'covered'
    to.stage.value = 'top'
    if (!motion.duration) hideCovered()
  }
  // The top one of them may still have to slide out; the page view removes it then.
  for (const page of closed) if (page !== from || !isBack || !duration) close(page)
  settle()
  options.after(to.route.value, from?.route.value ?? nowhere)
}

/** A page stays drawn until the one that slides over it has arrived. */
export function hideCovered() {
  for (const page of livingPages) if (page.stage.value === 'covered') page.stage.value = 'hidden'
}

export function close(page: Page) {
  page.isLeft = true
  page.tell('unload')
  livingPages.delete(page)
}

/** The slide that the page views are to play for the latest change. */
export let motion: { page?: Page; isBack: boolean; duration: number } = { isBack: false, duration: 0 }

function leave(steps: number, duration = slideTime) {
  const isPassed = (page: Page) => !isOpen(page) && !page.isFilled.value
  const left = stack.value.slice(0, Math.max(1, stack.value.length - steps))
  while (left.length > 1 && isPassed(left.at(-1)!)) left.pop()
  change(left, duration)
}

/**
 * The shopper's own step back: page arrow, the phone's key, the browser, a swipe. It gives up a page that is
 * still being opened, else asks what lies on the page; false when there is nothing left to go back to.
 */
function pressBack(steps = 1, duration = slideTime): boolean {
  hideLoading() // they wait no longer, and its mask would hold back their taps on the page beneath
  if (isGuarding) {
    ticket++
    isGuarding = false
  } else if (topPage()?.refusesBack()) {
    // Used up: a popup closes, or the page asks first.
    void nextTick(settle)
    return true
  } else if (stack.value.length > 1) leave(steps, duration)
  else return false
  settle()
  return true
}

export interface Router {
  push<Name extends PageName>(target: Destination<Name>): Promise<void>
  replace<Name extends PageName>(target: Destination<Name>): Promise<void>
  /** Switches to a tab page and closes every other page. */
  pushTab<Name extends PageName>(target: Destination<Name>): Promise<void>
  /** Closes all pages and opens one. */
  replaceAll<Name extends PageName>(target: Destination<Name>): Promise<void>
  /** Closes pages without asking them. Throws when there is no page to return to. */
  back(pages?: number): void
  pressBack(duration?: number): boolean
  readonly currentRoute: Route
}

export const router: Router & {
  readonly pages: readonly Page[]
  /** A page was asked for, and its guard has yet to answer. */
  readonly isOpening: boolean
  /** The tab pages open anew from now on. */
  forgetTabs(): void
  /** Closes pages that lie under the top one, so that back passes over them. */
  closeBeneath(isUnwanted: (page: Page) => boolean): void
} = {
  push: (target) => open('push', target),
  replace: (target) => open('replace', target),
  pushTab: (target) => open('tab', target),
  replaceAll: (target) => open('reset', target),
  back(pages = 1) {
    if (stack.value.length < 2) throw new Error('There is no page to return to')
    leave(pages)
  },
  pressBack: (duration) => pressBack(1, duration),
  get currentRoute() {
    return topPage()?.route.value ?? nowhere
  },
  get pages() {
    return stack.value
  },
  get isOpening() {
    return isGuarding
  },
  forgetTabs() {
    const unseen = [...tabs.values()].filter((page) => !stack.value.includes(page))
    tabs.clear() // one that is on the stack closes when it is left
    unseen.forEach(close)
  },
  closeBeneath(isUnwanted) {
    const closed = stack.value.slice(1, -1).filter(isUnwanted)
    stack.value = stack.value.filter((page) => !closed.includes(page))
    closed.forEach(close)
    settle()
  },
}

/**
 * The router as one page sees it. A hidden page whose late answer wants to go back would close somebody else's
 * page, so only the page on top is heard; one that has just left may still finish what it does in the same task.
 */
export function routerOf(page: Page): Router {
  let mayFinish = false
  const isHeard = () => {
    const isTop = topPage() === page
    if (isTop && !mayFinish) {
      mayFinish = true
      setTimeout(() => (mayFinish = false))
    }
    return isTop || mayFinish
  }
  return {
    push: async (target) => void (isHeard() && (await router.push(target))),
    replace: async (target) => void (isHeard() && (await router.replace(target))),
    pushTab: async (target) => void (isHeard() && (await router.pushTab(target))),
    replaceAll: async (target) => void (isHeard() && (await router.replaceAll(target))),
    back: (pages) => void (isHeard() && router.back(pages)),
    pressBack: (duration) => isHeard() && router.pressBack(duration),
    get currentRoute() {
      return router.currentRoute
    },
  }
}

/** What lies over the lowest page has an entry of its own: the browser's back would else leave the app. */
function pagesInBrowser(): readonly Page[] {
  const [lowest, above] = stack.value
  return lowest?.isStill && !above ? [lowest, { ...lowest, id: `${lowest.id} layer` }] : stack.value
}

/** Opens the page of the address in the browser; everything else that a restart left there is cleared away. */
export function startRouter(settings: RouterOptions): Promise<void> {
  options = settings
  addRecords(settings.records)
  settle = followStack(pagesInBrowser, {
    onBack: (steps) => {
      if (!pressBack(steps)) settle()
    },
    onAddress: (address) => void open('push', address).finally(settle),
  })
  watch(
    () => !!topPage()?.isStill,
    () => settle(),
  )
  return open('push', currentAddress())
}
