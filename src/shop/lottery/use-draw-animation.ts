import { onScopeDispose, watch } from 'vue'
import { showToast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'

/**
 * Returns a function that waits until the animation of a draw has ended and its page is on top. If the shopper leaves
 * the page before that, the function never resolves, and a toast shows the result on the next page.
 */
export function useDrawAnimation() {
  const page = usePage()
  const isLeft = new Promise<true>((resolve) => onScopeDispose(() => resolve(true)))
  const untilPageOnTop = () =>
    new Promise<void>((resolve) => {
      if (page?.isTop.value ?? true) return resolve()
      const stop = watch(page!.isTop, (isTop) => {
        if (!isTop) return
        stop()
        resolve()
      })
    })

  return async (animation: unknown, resultText: string) => {
    if (!(await Promise.race([isLeft, Promise.resolve(animation).then(untilPageOnTop)]))) return
    showToast({ title: resultText })
    await new Promise(() => {})
  }
}
