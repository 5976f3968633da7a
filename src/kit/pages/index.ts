/** The stack of living pages: every page that a shopper comes back to is as it was left. */
export * from './hooks'
export { coverPage, useLayer } from './layers'
export { fetchLikelyPages, whenIdle } from './load'
export type { Page, PageGiven, PageName, PageParams, PageRecord, PageScroll, Route, ShareCard } from './page'
export type { Query } from './address'
export { router, startRouter, titleOf, type Destination, type Router, type Target } from './router'
export { default as PageStack } from './PageStack.vue'
