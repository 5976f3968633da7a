import { PhoneError } from '@/kit/failure'
import { showToast } from '@/kit/feedback'

/** For a call that the shopper waits for. What the back end refuses the request client shows by itself. */
export function sayIfOffline(error: unknown): void {
  if (error instanceof PhoneError) showToast({ title: '网络不给力，请稍后再试' })
}
