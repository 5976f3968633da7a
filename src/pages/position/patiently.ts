import { hideLoading, showLoading, showToast } from '@/kit/feedback'

let isBusy = false

/**
 * Asks one thing at a time: a second tap waits for nothing. A quick answer needs no sign of waiting, and a failure is
 * told to the shopper, who may try again.
 */
export async function patiently<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
  if (isBusy) return
  isBusy = true
  const sign = setTimeout(() => showLoading('请稍候', true), 300)
  try {
    return await ask()
  } catch (error) {
    // A refusal of the server is a plain record, and the shopper has been told.
    if (error instanceof Error) showToast({ title: error.message, icon: 'none' })
  } finally {
    clearTimeout(sign)
    hideLoading()
    isBusy = false
  }
}
