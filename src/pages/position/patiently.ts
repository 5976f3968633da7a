import { hideLoading, showLoading, showToast } from '@/kit/feedback'
import { tellFailure } from '@/utils/failures'

let isBusy = false

/**
 * Asks the map one thing at a time: a second tap changes nothing. A quick answer needs no sign of waiting. The shopper is
 * told of a failure, and of a place that the map doesn't know.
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
