import { useLoadingMask } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { usePage } from '@/kit/pages'
import { showError } from '@/utils/failures'

/**
 * Returns a function that runs a request to the map service and returns its result. A loading mask covers the page
 * meanwhile. Errors are shown. If the result is `undefined`, a message says that the map service doesn't know the place.
 * If the shopper has left the page meanwhile, the function returns `undefined` without a message.
 */
export function useMapRequest() {
  const page = usePage()!
  const runWithLoadingMask = useLoadingMask()
  return async function runMapRequest<Answer>(request: () => Promise<Answer>): Promise<Answer | undefined> {
    try {
      const result = await runWithLoadingMask('请稍候', request)
      if (!page.isTop.value) return
      if (result === undefined) showToast({ title: '地图上没有找到这里，请换一个地址试试', icon: 'none' })
      return result
    } catch (error) {
      if (!page.isTop.value) return
      if (error instanceof Error) showToast({ title: error.message, icon: 'none' })
      else showError(error)
    }
  }
}
