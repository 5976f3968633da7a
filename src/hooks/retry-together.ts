import { nextTick, onScopeDispose, watch } from 'vue'
import { onOnline, onShow, usePage, type Page } from '@/kit/pages'
import { minCache } from '@/utils/min-cache'

/** How to ask again for what each page is without. */
const missing = new WeakMap<Page, Set<() => unknown>>()

/**
 * What fails together comes back together: a page may have one "try again" for several questions. Whatever had failed
 * when another question was asked is asked for again as soon as that one is answered, what got no answer as soon as the
 * network is back, and whatever was refused when somebody returns from the login.
 */
export function retryTogether(shown: { readonly state: string; readonly refusal?: string }, ask: () => unknown): void {
  onOnline(() => shown.state === 'failed' && !shown.refusal && ask())
  /** The login, since the page may have been left by the time that it is refused. */
  let askedBy: unknown = minCache.get('ut')
  onShow(async () => {
    await nextTick() // what asks at each show does so by itself
    const login = minCache.get('ut')
    if (shown.state === 'failed' && login && login !== askedBy) ask()
  })
  const page = usePage()
  if (!page) return
  const failed = missing.get(page) ?? new Set()
  missing.set(page, failed)
  let others: (() => unknown)[] = []
  const follow = (state: string) => {
    if (state === 'loading') askedBy = minCache.get('ut')
    if (state === 'failed') failed.add(ask)
    else failed.delete(ask)
    if (state === 'loading') others = [...failed]
    if (state === 'ready') for (const other of others) if (failed.has(other)) other()
  }
  watch(() => shown.state, follow, { flush: 'sync' })
  onScopeDispose(() => failed.delete(ask))
}
