import { hideLoading, showLoading, showToast } from '@/kit/feedback'
import { tellFailure } from '@/utils/failures'

let isBusy = false

/**
 * Runs a request to the map service and returns its result. Further taps are ignored until the request has ended.
 * After 300 ms, a loading sign appears. Errors are shown, and so is a message if the map service doesn't know the
 * place, which is `undefined`.
 */
export async function patiently<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
  if (isBusy) return
  isBusy = true
  const sign = setTimeout(() => showLoading('请稍候', true), 300)
  try {
    const answer = await ask()
    if (answer === undefined) showToast({ title: '地图上没有找到这里，请换一个地址试试', icon: 'none' })
    return answer
  } catch (error) {
    if (error instanceof Error) showToast({ title: error.message, icon: 'none' })
    else tellFailure(error)
  } finally {
    clearTimeout(sign)
    hideLoading()
    isBusy = false
  }
}
