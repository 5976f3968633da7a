// Opens and closes the app's pages, which form a stack. A new page slides over the current one, which stays alive
// beneath it. A shopper who goes back from a product finds the list of products as they left it. `PageView.vue` renders
// each page, and `history.ts` keeps the browser's history in line with the stack.
import { nextTick, shallowReactive, shallowRef, watch } from 'vue'
import { hideLoading, showToast } from '../feedback'
import { encodeQuery, splitUrl, type Query } from './url'
import { urlsBeneath, currentUrl, syncHistoryWithStack } from './history'
import { rememberBackPress, rememberViewChange } from './stray-taps'
import {
  createPage,
  type Page,
  type PageGiven,
  type PageName,
  type PageParams,
  type PageRecord,
  type Route,
} from './page'

/**
 * Parameters of a page, as the code that opens the page can write them. Numbers and booleans are accepted where the
 * page reads text. Values that are `null` or `undefined` are left out.
 */
type Sent<Params> = {
  [Field in keyof Params]: Params[Field] | null | undefined | (string extends Params[Field] ? number | boolean : never)
}

/** Parameters of the page, which become its query. They can be left out if the page requires none. */
type OwnParams<Name> = Name extends keyof PageParams
  ? {} extends PageParams[Name]
    ? { params?: Sent<PageParams[Name]> }
    : { params: Sent<PageParams[Name]> }
  : { params?: undefined }

export type Target<Name extends PageName = PageName> = {
  name?: Name
  path?: string
  /**
   * Data that are passed in memory, such as secrets, or details that the tapped tile already shows. They are gone after
   * a reload.
   */
  given?: Name extends keyof PageGiven ? PageGiven[Name] : undefined
  /** Length of the opening slide in ms. With 0, the page opens without a slide. */
  animationDuration?: number
} & OwnParams<Name>

/** Page to open. Its name is enough if it requires no parameters. A text that begins with a slash is an address. */
export type Destination<Name extends PageName = PageName> =
  | Target<Name>
  | ({} extends OwnParams<Name> ? Name : never)
  | `/${string}`

type MaybePromise<T> = T | Promise<T>
interface RouterOptions {
  /** Pages that are known from the start, such as the tab pages. */
  records: readonly PageRecord[]
  /**
   * Loads the rest of the page table. Called when a page is opened that isn't in `records`, or when the app has nothing
   * else to do.
   */
  moreRecords: () => Promise<readonly PageRecord[]>
  /**
   * Name of the tab page that opens for unknown addresses. It also lies beneath any page that would otherwise be alone
   * on the stack.
   */
  home: string
  /** Returns only those parameters that belong in the query. */
  cleanParams: (params: Query) => Query
  /**
   * Called before a page opens. Can return another target to open instead. `guard` is then called for that target, too.
   */
  guard: (to: Route, record: PageRecord) => MaybePromise<Target | void>
  /**
   * Whether the shopper may return to the page. If not, such as for members' pages after a logout, steps back skip the
   * page. A page on which something was typed is never skipped.
   */
  mayReturnTo: (page: Page) => boolean
  afterNavigation: (to: Route, from: Route) => void
}

interface PreparedPage {
  record: PageRecord
  route: Route
  given: Query
  duration: number
}
type Opening = 'push' | 'replace' | 'tab' | 'reset'

export const slideTime = 180
const emptyRoute: Route = { name: '', path: '', aliasPath: '', fullPath: '', query: {} }

const byName = new Map<string, PageRecord>()
const byPath = new Map<string, PageRecord>()
let options: RouterOptions
let syncHistory = () => {}
/**
 * Number of the latest navigation. While a navigation waits for its guard, a newer one raises the number, and the older
 * one gives up.
 */
let latestNavigation = 0
let isGuarding = false

const stack = shallowRef<readonly Page[]>([])
const tabPages = new Map<string, Page>()
/**
 * All pages on the stack, all tab pages that were opened, and pages that still slide out. They stay in the order in
 * which they were opened, since a page that is moved within the document loses its scroll position.
 */
export const livingPages = shallowReactive(new Set<Page>())

const topPage = () => stack.value.at(-1)
export const mayReturnTo = (page: Page) => options.mayReturnTo(page)

function addRecords(records: readonly PageRecord[]) {
  for (const record of records) {
    if (!byName.has(record.name)) byName.set(record.name, record)
    if (!byPath.has(record.path)) byPath.set(record.path, record)
  }
  for (const record of records) if (!byPath.has(record.aliasPath)) byPath.set(record.aliasPath, record)
}

let recordsLoading: Promise<void> | undefined
let isComplete = false
function loadMoreRecords(): Promise<void> {
  recordsLoading ??= options.moreRecords().then(
    (records) => {
      addRecords(records)
      isComplete = true
    },
    (error) => {
      recordsLoading = undefined // the next call loads the page table again
      throw error
    },
  )
  return recordsLoading
}

export async function allPageRecords(): Promise<PageRecord[]> {
  if (!isComplete) await loadMoreRecords()
  return [...byName.values()]
}

/** Returns the title of a page, or `undefined` if that part of the page table isn't loaded yet. */
export const pageTitleOf = (name: string) => byName.get(name)?.title

const thenOrNow = <T, R>(value: MaybePromise<T>, next: (value: T) => MaybePromise<R>): MaybePromise<R> =>
  value instanceof Promise ? value.then(next) : next(value)

/** Converts a text to a target. A text that begins with a slash is an address, and any other text a page's name. */
const toTarget = (target: Target | string): Target =>
  typeof target !== 'string' ? target : target.startsWith('/') ? { path: target } : { name: target as PageName }

function preparePage(wanted: Target | string): MaybePromise<PreparedPage> {
  const target = toTarget(wanted)
  const { path, query } = splitUrl(target.path ?? '')
  const findRecord = () => (target.name ? byName.get(target.name) : byPath.get(path))
  const prepare = () => preparedPageOf(findRecord(), query, target)
  return findRecord() || isComplete ? prepare() : loadMoreRecords().then(prepare)
}

function preparedPageOf(
  record = byName.get(options.home)!,
  query: Query,
  { params = {}, given = {}, animationDuration = slideTime }: Target = {},
): PreparedPage {
  const text = encodeQuery(options.cleanParams({ ...query, ...params }))
  const aliasPath = byPath.get(record.aliasPath) === record ? record.aliasPath : record.path
  return {
    record,
    route: {
      name: record.name,
      path: record.path,
      aliasPath,
      fullPath: text ? `${aliasPath}?${text}` : aliasPath,
      // Reads the query back from the address, so that the page gets the same values as after a reload.
      query: splitUrl(`?${text}`).query,
    },
    given,
    duration: animationDuration,
  }
}

/**
 * Finds the page and calls `guard`, which may lead to another page instead. Returns a promise only if there is
 * something to wait for. Otherwise the page opens within the tap itself.
 */
function passGuard(target: Target | string, redirects = 10): MaybePromise<PreparedPage> {
  return thenOrNow(preparePage(target), (prepared) =>
    thenOrNow(redirects ? options.guard(prepared.route, prepared.record) : undefined, (other) =>
      other ? passGuard(other, redirects - 1) : prepared,
    ),
  )
}

async function openPage(opening: Opening, target: Target | string): Promise<void> {
  const ownNavigation = ++latestNavigation
  const passed = passGuard(target)
  isGuarding = passed instanceof Promise
  if (!(passed instanceof Promise)) return putOnStack(opening, passed)
  const prepared = await passed.catch((error) => console.error('router', error))
  if (ownNavigation !== latestNavigation) return
  isGuarding = false
  if (prepared) return putOnStack(opening, prepared)
  // The rest of the page table couldn't be loaded.
  showToast({ title: '网络不给力，请稍后再试' })
  if (!stack.value.length) await openPage(opening, options.home)
}

function putOnStack(opening: Opening, { record, route, given, duration }: PreparedPage) {
  const isRoot = record.isTab || record.isEntry
  const page = (record.isTab && tabPages.get(record.name)) || createPage(record, route, given)
  page.route.value = route
  livingPages.add(page)
  if (record.isTab) tabPages.set(record.name, page)
  if (isRoot) return changeStack([page], 0)

  const beneath = {
    push: stack.value.length ? stack.value : pagesBeforeReload(),
    replace: stack.value.slice(0, -1),
    tab: [],
    reset: [],
  }[opening]
  changeStack([...(beneath.length ? beneath : [pageForUrl()]), page], opening === 'push' ? duration : 0)
}

/**
 * Returns the page for an address, to be put under another page in the stack. The page is built only when the shopper
 * goes back to it. Without an address, returns the home page.
 */
function pageForUrl(url = ''): Page {
  const { path, query } = splitUrl(url)
  const { record, route } = preparedPageOf(byPath.get(path), query)
  const page = tabPages.get(record.name) ?? createPage(record, route)
  if (record.isTab) tabPages.set(record.name, page)
  livingPages.add(page)
  return page
}

/**
 * Returns the pages that lay beneath the current one before a reload. iPhones reload the app when they run out of
 * memory, and the shopper can still go back the same way.
 */
const pagesBeforeReload = () => [...new Set(urlsBeneath().map(pageForUrl))]

function changeStack(next: readonly Page[], duration: number) {
  const from = topPage()
  const closed = stack.value.filter((page) => !next.includes(page) && tabPages.get(page.record.name) !== page)
  const to = next.at(-1)!
  for (const page of closed) page.isClosed = true
  const isBack = !!from && closed.includes(from) && stack.value.includes(to)
  stack.value = next
  if (from !== to) {
    rememberViewChange()
    latestSlide = { page: isBack ? from : to, isBack, duration: from ? duration : 0 }
    if (from) from.stage.value = closed.includes(from) ? 'closing' : 'covered'
    to.stage.value = 'top'
    if (!latestSlide.duration) hideCoveredPages()
  }
  // If the top page still has to slide out, its `PageView` closes it afterwards.
  for (const page of closed) if (page !== from || !isBack || !duration) closePage(page)
  syncHistory()
  options.afterNavigation(to.route.value, from?.route.value ?? emptyRoute)
}

/** Hides the pages beneath the top one. Called when the top page has finished sliding over them. */
export function hideCoveredPages() {
  for (const page of livingPages) if (page.stage.value === 'covered') page.stage.value = 'hidden'
}

export function closePage(page: Page) {
  page.isClosed = true
  page.emit('unload')
  livingPages.delete(page)
}

/** Sliding animation of the latest navigation, which the `PageView` of `page` plays. */
export let latestSlide: { page?: Page; isBack: boolean; duration: number } = { isBack: false, duration: 0 }

function goBack(steps: number, duration = slideTime) {
  const isSkipped = (page: Page) => !mayReturnTo(page) && !page.hasUnsavedInput.value
  const remaining = stack.value.slice(0, Math.max(1, stack.value.length - steps))
  while (remaining.length > 1 && isSkipped(remaining.at(-1)!)) remaining.pop()
  changeStack(remaining, duration)
}

/**
 * Handles a step back by the shopper: the page's arrow, the phone's back key, the browser's button or a swipe. If
 * another page is about to open, the step only cancels that. If a popup is open, the popup closes. Otherwise the page
 * closes, unless it refuses. Returns false if there is no page to go back to.
 */
function pressBack(steps = 1, duration = slideTime): boolean {
  rememberBackPress()
  hideLoading() // otherwise, the loading indicator would block taps on the page beneath
  if (isGuarding) {
    latestNavigation++
    isGuarding = false
  } else if (topPage()?.handleBackPress()) {
    // The step back may have closed a popup that has an entry in the history.
    void nextTick(syncHistory)
    return true
  } else if (stack.value.length > 1) goBack(steps, duration)
  else return false
  syncHistory()
  return true
}

export interface Router {
  push<Name extends PageName>(target: Destination<Name>): Promise<void>
  replace<Name extends PageName>(target: Destination<Name>): Promise<void>
  /** Switches to a tab page and closes all pages that aren't tab pages. */
  pushTab<Name extends PageName>(target: Destination<Name>): Promise<void>
  /**
   * Closes all pages that aren't tab pages, and opens another page. The home page lies beneath the opened page, unless
   * that is a tab page itself.
   */
  replaceAll<Name extends PageName>(target: Destination<Name>): Promise<void>
  /** Goes back by this number of pages, without asking them. Throws an error if there is no page to go back to. */
  back(pages?: number): void
  pressBack(duration?: number): boolean
  readonly currentRoute: Route
}

export const router: Router & {
  readonly pages: readonly Page[]
  /** Whether a page is about to open, but the check before it (`guard`) hasn't ended yet. */
  readonly isOpening: boolean
  /** Makes all tab pages start afresh when they are opened next, such as after a logout. */
  resetTabs(): void
  /** Closes pages that lie between the lowest and the top one, so that steps back skip them. */
  closeBeneath(isUnwanted: (page: Page) => boolean): void
} = {
  push: (target) => openPage('push', target),
  replace: (target) => openPage('replace', target),
  pushTab: (target) => openPage('tab', target),
  replaceAll: (target) => openPage('reset', target),
  back(pages = 1) {
    if (stack.value.length < 2) throw new Error('There is no page to return to')
    goBack(pages)
  },
  pressBack: (duration) => pressBack(1, duration),
  get currentRoute() {
    return topPage()?.route.value ?? emptyRoute
  },
  get pages() {
    return stack.value
  },
  get isOpening() {
    return isGuarding
  },
  resetTabs() {
    const unseen = [...tabPages.values()].filter((page) => !stack.value.includes(page))
    tabPages.clear() // a tab page that is still on the stack closes when the shopper leaves it
    unseen.forEach(closePage)
  },
  closeBeneath(isUnwanted) {
    const closed = stack.value.slice(1, -1).filter(isUnwanted)
    stack.value = stack.value.filter((page) => !closed.includes(page))
    closed.forEach(closePage)
    syncHistory()
  },
}

/**
 * Returns the router for one page. It ignores calls unless that page is on top, since a hidden page that gets a late
 * response would otherwise close another page. A page that has just navigated can make further calls until the current
 * task ends.
 */
export function routerOf(page: Page): Router {
  let mayFinish = false
  const mayNavigate = () => {
    const isTop = topPage() === page
    if (isTop && !mayFinish) {
      mayFinish = true
      setTimeout(() => (mayFinish = false))
    }
    return isTop || mayFinish
  }
  return {
    push: async (target) => void (mayNavigate() && (await router.push(target))),
    replace: async (target) => void (mayNavigate() && (await router.replace(target))),
    pushTab: async (target) => void (mayNavigate() && (await router.pushTab(target))),
    replaceAll: async (target) => void (mayNavigate() && (await router.replaceAll(target))),
    back: (pages) => void (mayNavigate() && router.back(pages)),
    pressBack: (duration) => mayNavigate() && router.pressBack(duration),
    get currentRoute() {
      return router.currentRoute
    },
  }
}

/**
 * Returns the pages for which the browser needs entries in its history. A popup over the lowest page counts as a page
 * of its own, or else the browser's back button would leave the app instead of closing the popup.
 */
function pagesWithHistoryEntry(): readonly Page[] {
  const [lowest, above] = stack.value
  return lowest?.isBlocked && !above ? [lowest, { ...lowest, id: `${lowest.id} layer` }] : stack.value
}

/**
 * Starts the router and opens the page of the browser's address. After a reload, the pages that lay beneath it are
 * there again.
 */
export function startRouter(settings: RouterOptions): Promise<void> {
  options = settings
  addRecords(settings.records)
  syncHistory = syncHistoryWithStack(pagesWithHistoryEntry, {
    onBack: (steps) => {
      if (!pressBack(steps)) syncHistory()
    },
    onUrl: (url) => void openPage('push', url).finally(syncHistory),
  })
  watch(
    () => !!topPage()?.isBlocked,
    () => syncHistory(),
  )
  return openPage('push', currentUrl())
}
