import {
  computed,
  getCurrentInstance,
  inject,
  onBeforeMount,
  onScopeDispose,
  type ComputedRef,
  type InjectionKey,
} from 'vue'
import type { Query } from './address'
import type { Page, PageGiven, PageScroll, ShareCard } from './page'
import { router, routerOf, type Router } from './router'

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page that this component stands on; nothing for what is drawn beside all pages. */
export const usePage = (): Page | undefined => (getCurrentInstance() ? inject(pageKey, undefined) : undefined)

/** The router as the current component's page sees it; nothing outside a component. */
export function useRouter(): Router {
  const page = usePage()
  if (page) return routerOf(page)
  return (getCurrentInstance() ? router : undefined) as Router
}

/** The query of the component's own page, whatever page lies on top of it. */
export function useRoute<Params extends object = Query>(): ComputedRef<Params> {
  const page = usePage()
  return computed(() => (page?.route.value.query ?? {}) as Params)
}

/** What the opener handed over in memory: nothing after a reload. */
export const useGiven = <Name extends keyof PageGiven>(_page: Name) =>
  (usePage()?.given ?? {}) as Partial<PageGiven[Name]>

function listen<Event extends Parameters<Page['on']>[0]>(event: Event, handler: Parameters<Page['on']>[1]) {
  const stop = usePage()?.on(event, handler as never)
  if (stop) onScopeDispose(stop)
}

/** Once, with the page's query, before anything is drawn. */
export function onLoad(handler: (query: Query) => void) {
  const page = usePage()
  onBeforeMount(() => handler(page?.route.value.query ?? {}))
}
/** The first time and on every return, also from the background. */
export const onShow = (handler: () => void) => listen('show', handler)
/** Once, when the first frame has been drawn. */
export const onReady = (handler: () => void) => listen('ready', handler)
export const onHide = (handler: () => void) => listen('hide', handler)
/** The network is back, or was while the page lay beneath another: whatever got lost meanwhile is asked for again. */
export const onOnline = (handler: () => void) => listen('online', handler)
/** The server has refused what was done on the page: it may have changed on another phone, or at the store. */
export const onOutdated = (handler: () => void) => listen('outdated', handler)
export const onUnload = (handler: () => void) => listen('unload', handler)
/** The page's own pull-down; the indicator stays until the returned promise has settled. */
export const onPullDownRefresh = (handler: () => void | Promise<unknown>) => listen('pullDown', handler)
export const onPageScroll = (handler: (scroll: PageScroll) => void) => listen('scroll', handler as never)
/** Asked before the shopper's step back; false has used up the press. */
export const onBackPress = (handler: () => boolean | void) => listen('backPress', handler)
export const onShareAppMessage = (handler: () => ShareCard) => listen('share', handler as never)
