import { onScopeDispose, watch } from 'vue'
import { onOnline, usePage, type Page } from '@/kit/pages'

/** How to ask again for what each page is without. */
const missing = new WeakMap<Page, Set<() => unknown>>()

/**
 * What fails together comes back together: a page may have one "try again" for several questions. Whatever had failed
 * when another question was asked is asked for again as soon as that one is answered, and what got no answer as soon as
 * the network is back.
 */
export function retryTogether(shown: { readonly state: string; readonly refusal?: string }, ask: () => unknown): void {
  onOnline(() => shown.state === 'failed' && !shown.refusal && ask())
  const page = usePage()
  if (!page) return
  const failed = missing.get(page) ?? new Set()
  missing.set(page, failed)
  let others: (() => unknown)[] = []
  const follow = (state: string) => {
    if (state === 'failed') failed.add(ask)
    else failed.delete(ask)
    if (state === 'loading') others = [...failed]
    if (state === 'ready') for (const other of others) if (failed.has(other)) other()
  }
  watch(() => shown.state, follow, { flush: 'sync' })
  onScopeDispose(() => failed.delete(ask))
}
