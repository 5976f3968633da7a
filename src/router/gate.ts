// Checks that run before a page opens. For example, a guest who opens their orders first gets to the login.
import { hideLoading, showLoading } from '@/kit/feedback'
import type { Page, PageRecord, Route, Target } from '@/kit/pages'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore } from '@/store/modules/login'
import { isSingleStore } from '@/store/shop'
import { minCache } from '@/utils/min-cache'
import { ensureStoreChosen } from './position-service'
import { pause } from '@/utils/pause'

/** Returns the login as the page to open. After the login, the shopper gets to the page `to`. */
export const loginTargetFor = (to: Pick<Route, 'name' | 'query'>): Target => ({
  name: 'UserLogin',
  // `redirect` comes last, since the query may contain another `redirect`, which must not replace this one.
  params: { ...to.query, redirect: to.name },
})

/**
 * Whether an open page is for members only: a page with `needsLogin`, or an identity check (`UserAuth…`). Exception:
 * the identity check of a guest who has forgotten the password (`style` 2).
 */
export const isForMembers = ({ record, route }: Page): boolean =>
  !!record.needsLogin || (record.name.startsWith('UserAuth') && Number(route.value.query.style) !== 2)

const logGateError = (error: unknown) => console.error('router beforeEachError:', error)

/**
 * Returns a function that sends a request and never rejects. Pages that open at the same time share one request. Once
 * it has ended, the next call sends a new one.
 */
function createSharedRequest(send: () => Promise<unknown>) {
  let running: Promise<unknown> | undefined
  return () =>
    (running ??= send()
      .catch(logGateError)
      .finally(() => (running = undefined)))
}
export const loadSettings = createSharedRequest(() => useAppStore().getAppBaseInfo())
const loadMember = createSharedRequest(() => useLoginStore().getUserInfo({ isAside: true }))

const ensureStoreChosenOnce = createSharedRequest(ensureStoreChosen)
const waitAtMostASecond = (requests: unknown[]) => Promise.race([Promise.all(requests), pause(1000)])

/**
 * Checks each page before it opens, and may return another page to open instead, such as the login. Most pages open at
 * once. Members' pages wait up to a second for the member's data and the retailer's settings, if these aren't loaded
 * yet.
 */
export function guard(to: Route, page: PageRecord): Target | void | Promise<Target | void> {
  // If the app shows a single store instead of the whole mall, it needs to know this store before it can show goods.
  // The home page chooses the store, but a shopper who follows a link skips the home page.
  const lacksStore = isSingleStore() && !minCache.get('store')?.storeId && minCache.get('position')
  if (!lacksStore || page.isPlaceless) return checkAccess(to, page)
  return waitAtMostASecond([ensureStoreChosenOnce()]).then(() => checkAccess(to, page))
}

function checkAccess(to: Route, { needsLogin }: PageRecord): Target | void | Promise<Target | void> {
  const settings = minCache.get('appInfo') ? undefined : loadSettings()
  if (to.name === 'Preload') return // the launch page waits for nothing
  // Removes parameters that make a link dangerous, since anybody can send links. `token` could log the shopper into the
  // sender's game. `redirect` and `name` could open a web page that looks like ours after a login or an identity check.
  const { token, ...params } = to.query
  if (token && to.path.endsWith('/game')) return { path: to.path, params }
  if ([params.redirect, params.name].includes('webViewIndex')) return { path: to.path }
  if (!minCache.get('ut')) return needsLogin ? loginTargetFor(to) : undefined
  // Leads members from a maker's poster to the tab "我的". The poster invites people to register, and members already
  // have an account.
  if (to.name === 'UserLogin' && params.makerNum && !params.redirect) return { name: 'Mine' }
  const member = useLoginStore().userInfo.id ? undefined : loadMember()
  if (!needsLogin) return
  if (settings || member || to.name === 'MyDistributionApply') return checkMemberAccess(to, [settings, member])
}

/**
 * Returns the login, since the server has ended the old login while the page was being opened. After the next login,
 * only the same member gets to that page.
 */
async function loginTargetAfterExpiry(to: Route): Promise<Target> {
  const { rememberPageForNextLogin } = await import('./expired-login')
  rememberPageForNextLogin(to)
  return loginTargetFor(to)
}

/**
 * Checks a members' page. Waits for the member's data, so that a login which the server has ended is noticed before the
 * page opens. After a second, the page opens without them. The application for distributors also waits until the server
 * has said whether the member is a distributor already.
 */
async function checkMemberAccess(to: Route, requests: unknown[]): Promise<Target | void> {
  await waitAtMostASecond(requests)
  if (!minCache.get('ut')) return loginTargetAfterExpiry(to)
  if (to.name !== 'MyDistributionApply') return
  showLoading('加载中')
  try {
    const { hasCommissionAccount } = await import('@/api/distribution')
    if (await hasCommissionAccount(useLoginStore().userInfo.id)) return { name: 'MyDistributionCenter' }
  } catch (error) {
    logGateError(error)
  } finally {
    hideLoading()
  }
  if (!minCache.get('ut')) return loginTargetAfterExpiry(to)
}
