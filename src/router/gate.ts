import { hideLoading, showLoading } from '@/kit/feedback'
import type { Page, PageRecord, Route, Target } from '@/kit/pages'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore } from '@/store/modules/login'
import { isSingleStore } from '@/store/shop'
import { minCache } from '@/utils/min-cache'
import { settleStore } from './position-service'
import { pause } from '@/utils/pause'

/** From there the shopper comes to the page that they wanted. */
export const toLogin = (to: Pick<Route, 'name' | 'query'>): Target => ({
  name: 'UserLogin',
  // A field of the wanted page that is itself named `redirect` must not replace the way back.
  params: { ...to.query, redirect: to.name },
})

/** A guest proves who they are for a forgotten password alone. */
export const isForMembers = ({ record, route }: Page): boolean =>
  !!record.needsLogin || (record.name.startsWith('UserAuth') && Number(route.value.query.style) !== 2)

const log = (error: unknown) => console.error('router beforeEachError:', error)

/** Pages that open meanwhile share one question. After a failure the next page asks again. */
function together(ask: () => Promise<unknown>) {
  let answer: Promise<unknown> | undefined
  return () =>
    (answer ??= ask()
      .catch(log)
      .finally(() => (answer = undefined)))
}
export const askSettings = together(() => useAppStore().getAppBaseInfo())
const askMember = together(() => useLoginStore().getUserInfo({ isAside: true }))

const askStore = together(settleStore)
const atMostASecond = (questions: unknown[]) => Promise.race([Promise.all(questions), pause(1000)])

/** Asked before every page. What a page shows of the settings and the member follows them when they come. */
export function guard(to: Route, page: PageRecord): Target | void | Promise<Target | void> {
  // Who comes by a link, past the home page, has to be in a store before there are goods to show.
  const lacksStore = isSingleStore() && !minCache.get('store')?.storeId && minCache.get('position')
  if (!lacksStore || page.isPlaceless) return admit(to, page)
  return atMostASecond([askStore()]).then(() => admit(to, page))
}

function admit(to: Route, { needsLogin }: PageRecord): Target | void | Promise<Target | void> {
  const settings = minCache.get('appInfo') ? undefined : askSettings()
  if (to.name === 'Preload') return // the splash is there to wait behind
  // Links come from anybody: one may bring the way into its sender's game, or name a page like ours for after a login or
  // another proof of who it is.
  const { token, ...params } = to.query
  if (token && to.path.endsWith('/game')) return { path: to.path, params }
  if ([params.redirect, params.name].includes('webViewIndex')) return { path: to.path }
  if (!minCache.get('ut')) return needsLogin ? toLogin(to) : undefined
  // A maker's poster invites to register: who has done so already is led on.
  if (to.name === 'UserLogin' && params.makerNum && !params.redirect) return { name: 'Mine' }
  const member = useLoginStore().userInfo.id ? undefined : askMember()
  if (!needsLogin) return
  if (settings || member || to.name === 'MyDistributionApply') return admitMember(to, [settings, member])
}

/** The login has ended while the page was being opened: nobody but its member is led there. */
async function toNewLogin(to: Route): Promise<Target> {
  const { noteLeft } = await import('./ended-login')
  noteLeft(to)
  return toLogin(to)
}

/** Members' pages open with their member known, so that a login which has ended is asked for first; but not at any price. */
async function admitMember(to: Route, questions: unknown[]): Promise<Target | void> {
  await atMostASecond(questions)
  if (!minCache.get('ut')) return toNewLogin(to)
  if (to.name !== 'MyDistributionApply') return
  showLoading('加载中')
  try {
    const { hasCommissionAccount } = await import('@/api/distribution')
    if (await hasCommissionAccount(useLoginStore().userInfo.id)) return { name: 'MyDistributionCenter' }
  } catch (error) {
    log(error)
  } finally {
    hideLoading()
  }
  if (!minCache.get('ut')) return toNewLogin(to)
}
