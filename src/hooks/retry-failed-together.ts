import { nextTick, onScopeDispose, watch } from 'vue'
import { onOnline, onShow, usePage, type Page } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'

/** Failed requests of each page, as functions that repeat them. */
const failedRequests = new WeakMap<Page, Set<() => unknown>>()

/**
 * Repeats the failed requests of a page together. A page may have several lists and records, but only a single "try
 * again":
 * - When any request of the page succeeds, the requests that had failed before that one began are repeated.
 * - When the network returns, requests that have failed without a message from the server are repeated.
 * - When the shopper returns to the page with a new login, all its failed requests are repeated.
 */
export function retryFailedTogether(
  request: { readonly state: string; readonly refusal?: string },
  load: () => unknown,
): void {
  onOnline(() => request.state === 'failed' && !request.refusal && load())
  /**
   * Login token with which the latest request was sent. The token may have changed by the time the response arrives.
   */
  let latestLogin: unknown = minCache.get('ut')
  onShow(async () => {
    await nextTick() // lets lists and records with `loads: 'atShow'` begin their own reload first
    const login = minCache.get('ut')
    if (request.state === 'failed' && login && login !== latestLogin) load()
  })
  const page = usePage()
  if (!page) return
  const failed = failedRequests.get(page) ?? new Set()
  failedRequests.set(page, failed)
  let earlierFailed: (() => unknown)[] = []
  const handleState = (state: string) => {
    if (state === 'loading') latestLogin = minCache.get('ut')
    if (state === 'failed') failed.add(load)
    else failed.delete(load)
    if (state === 'loading') earlierFailed = [...failed]
    if (state === 'ready') for (const other of earlierFailed) if (failed.has(other)) other()
  }
  watch(() => request.state, handleState, { flush: 'sync' })
  onScopeDispose(() => failed.delete(load))
}
