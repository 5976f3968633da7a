import { hideLoading, showLoading, showToast } from '@/kit/feedback'
import { showError } from '@/utils/failures'

let isBusy = false

/**
 * Runs a request to the map service and returns its result. Further taps are ignored until the request has ended.
 * A loading sign appears after 300 ms. Errors are shown. If the result is `undefined`, a message says that the map
 * service doesn't know the place.
 */
export async function runMapRequest<Answer>(request: () => Promise<Answer>): Promise<Answer | undefined> {
  if (isBusy) return
  isBusy = true
  const loadingTimer = setTimeout(() => showLoading('请稍候', true), 300)
  try {
    const result = await request()
    if (result === undefined) showToast({ title: '地图上没有找到这里，请换一个地址试试', icon: 'none' })
    return result
  } catch (error) {
    if (error instanceof Error) showToast({ title: error.message, icon: 'none' })
    else showError(error)
  } finally {
    clearTimeout(loadingTimer)
    hideLoading()
    isBusy = false
  }
}
