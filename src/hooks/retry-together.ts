import { onScopeDispose, watch } from 'vue'
import { usePage, type Page } from '@/kit/pages'

/** How to ask again for what each page is without. */
const missing = new WeakMap<Page, Set<() => unknown>>()

/** What fails together comes back together: a page may have one "try again" for several questions. */
export function retryTogether(shown: { readonly state: string }, ask: () => unknown): void {
  const page = usePage()
  if (!page) return
  const failed = missing.get(page) ?? new Set()
  missing.set(page, failed)
  let hasFailed = false
  const follow = (state: string) => {
    if (state === 'failed') hasFailed = !!failed.add(ask)
    else failed.delete(ask)
    if (state !== 'ready' || !hasFailed) return
    hasFailed = false
    for (const other of failed) other()
  }
  watch(() => shown.state, follow, { flush: 'sync' })
  onScopeDispose(() => failed.delete(ask))
}
