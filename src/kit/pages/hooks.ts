// Functions for components within a page: the page's router, its data and its events.
import {
  computed,
  getCurrentInstance,
  inject,
  onBeforeMount,
  onScopeDispose,
  type ComputedRef,
  type InjectionKey,
} from 'vue'
import type { Query } from './url'
import type { Page, PageGiven, PageScroll, ShareCard } from './page'
import { router, routerOf, type Router } from './router'

export const pageKey: InjectionKey<Page> = Symbol('page')

/** Returns the page that contains the current component, or `undefined` if the component lies outside of all pages. */
export const usePage = (): Page | undefined => (getCurrentInstance() ? inject(pageKey, undefined) : undefined)

/**
 * Returns the router for the current component. The router ignores calls from a page that is no longer on top. Outside
 * of a component, the result is `undefined`.
 */
export function useRouter(): Router {
  const page = usePage()
  if (page) return routerOf(page)
  return (getCurrentInstance() ? router : undefined) as Router
}

/** Returns the query of the component's own page, even if another page is on top. */
export function useRoute<Params extends object = Query>(): ComputedRef<Params> {
  const page = usePage()
  return computed(() => (page?.route.value.query ?? {}) as Params)
}

/** Returns the data that were passed to the page in memory (`given`). After a reload there are none. */
export const useGivenData = <Name extends keyof PageGiven>(_page: Name) =>
  (usePage()?.given ?? {}) as Partial<PageGiven[Name]>

function onPageEvent<Event extends Parameters<Page['on']>[0]>(event: Event, handler: Parameters<Page['on']>[1]) {
  const stop = usePage()?.on(event, handler as never)
  if (stop) onScopeDispose(stop)
}

/** Calls `handler` once with the page's query, before anything is rendered. */
export function onLoad(handler: (query: Query) => void) {
  const page = usePage()
  onBeforeMount(() => handler(page?.route.value.query ?? {}))
}
/**
 * Calls `handler` when the page opens, and each time the shopper returns to it, such as from another page or another
 * app. A popup that is added later misses the first of these calls.
 */
export const onShow = (handler: () => void) => onPageEvent('show', handler)
/**
 * Calls `handler` once, after the page was rendered for the first time. Never calls `handler` if another page has
 * opened above this page before this page was built.
 */
export const onReady = (handler: () => void) => onPageEvent('ready', handler)
export const onHide = (handler: () => void) => onPageEvent('hide', handler)
/**
 * Calls `handler` when the network is back, so that the page can repeat lost requests. If the page is covered at that
 * time, `handler` is called when the page is shown again.
 */
export const onOnline = (handler: () => void) => onPageEvent('online', handler)
/**
 * Calls `handler` when the page may show old data. For example, the server has refused an order's cancellation, since
 * the order was changed on another phone.
 */
export const onOutdated = (handler: () => void) => onPageEvent('outdated', handler)
export const onUnload = (handler: () => void) => onPageEvent('unload', handler)
/**
 * Calls `handler` when the shopper pulls the page down to refresh it. The spinner stays until the returned promise has
 * ended. Works only on pages with `pullDown` in the page table.
 */
export const onPullDownRefresh = (handler: () => void | Promise<unknown>) => onPageEvent('pullDown', handler)
export const onPageScroll = (handler: (scroll: PageScroll) => void) => onPageEvent('scroll', handler as never)
/**
 * Calls `handler` when the shopper goes back by a button, a key or a swipe. If `handler` returns false, the page stays
 * open. `router.back()` doesn't call it.
 */
export const onBackPress = (handler: () => boolean | void) => onPageEvent('backPress', handler)
/**
 * Registers the card that stands for the page when the page is shared in a chat. Nothing in the app asks for this card
 * yet.
 */
export const onShareAppMessage = (handler: () => ShareCard) => onPageEvent('share', handler as never)
