import { effectScope, nextTick, onScopeDispose, ref, watch } from 'vue'
import { feedback, hideLoading, showLoading } from '@/kit/feedback'
import { usePage } from '@/kit/pages'

/**
 * Returns a function that blocks the page with a loading mask while something is running: `await
 * runWithLoadingMask('请稍等', task)`. The mask is hidden while another page or layer is open.
 */
export function useLoadingMask() {
  const page = usePage()
  const work = ref<{ title: string; layers?: number }>()
  const isMaskVisible = () => page?.isTop.value !== false && page?.layers.size === work.value?.layers
  // The watcher has a scope of its own, since the components within a page are paused when another page covers it. The
  // mask would otherwise stay, and block the other page.
  const scope = effectScope(true)
  onScopeDispose(() => scope.stop())
  scope.run(() =>
    watch(
      () => (isMaskVisible() ? work.value?.title : undefined),
      (title, _, onCleanup) => {
        if (!title) return
        showLoading(title, true)
        const mask = feedback.loading
        onCleanup(() => feedback.loading === mask && hideLoading())
      },
      { flush: 'sync' },
    ),
  )

  return async function wait<Result>(title: string, task: () => Promise<Result>): Promise<Result> {
    await nextTick() // lets a sheet close first in which the shopper has just chosen something
    work.value = { title, layers: page?.layers.size }
    return task().finally(() => (work.value = undefined))
  }
}
