/**
 * Stack of the app's open pages. Pages beneath the current one stay alive, so that a shopper who goes back finds each
 * page as they left it.
 */
export * from './hooks'
export { addTopLayer, useLayer } from './layers'
export { fetchLikelyPages, whenIdle } from './load'
export type { Page, PageGiven, PageName, PageParams, PageRecord, PageScroll, Route, ShareCard } from './page'
export type { Query } from './url'
export { router, startRouter, pageTitleOf, type Destination, type Router, type Target } from './router'
export { default as PageStack } from './PageStack.vue'
