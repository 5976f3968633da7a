import { PhoneError } from '@/kit/failure'
import { dropToast, showToast, toldInPlace } from '@/kit/feedback'
import type { ServerReply } from './request/min-request'

/** The server knows the member no more: the request client has led the shopper to the login. */
export const hasLoginEnded = (answer: unknown): boolean => {
  const { statusCode, code } = (answer ?? {}) as Partial<ServerReply>
  return statusCode === 401 || Number(code) === 770012
}

const untold = new WeakSet<object>()
/** The request client has left it to the caller to tell this refusal. */
export const leaveUntold = (refusal: object) => void untold.add(refusal)

/**
 * Where a call ends that the shopper waits for and that has failed. Most refusals have been shown by the request client,
 * in the server's own words; those that it has left untold are shown here, and everything else with what to do next.
 */
export function tellFailure(error: unknown): void {
  if (hasLoginEnded(error)) return
  if (error instanceof PhoneError) return showToast({ title: '网络不给力，请稍后再试' })
  if (error instanceof Error) console.error(error)
  const refusal = refusalOf(error)
  if (!refusal) showToast({ title: '系统开小差了，请稍后再试' })
  else if (untold.delete(error as object)) showToast({ title: refusal, mask: true })
}

/** The server has said no, with a code at least. After anything else nobody knows whether it has done what it was asked. */
export const isRefusal = (error: unknown): error is Partial<ServerReply> =>
  !(error instanceof Error) && ((error as Partial<ServerReply> | null)?.code != null || hasLoginEnded(error))

/** Something has answered, a gateway or a service that has broken down, and can't tell what has become of it. */
export const isUnclear = (error: unknown) => !(error instanceof Error) && !isRefusal(error)

/** What there is to tell of it. That a login has ended says the login page. */
export const refusalOf = (error: unknown) => (hasLoginEnded(error) ? undefined : wordsOf(error))

/** The server's own words, where it has refused; but what it says to guests may be about tokens. */
export function wordsOf(error: unknown): string | undefined {
  if (error instanceof Error) return
  if (hasLoginEnded(error)) return '请先登录'
  const { errorMessage, message, msg } = (error ?? {}) as Partial<ServerReply>
  return errorMessage || message || msg
}

/** For a page that tells the refusal in the place of what was asked for: the request client need not tell it, too. */
export function refusalInPlace(error: unknown): string | undefined {
  const refusal = wordsOf(error)
  if (refusal) toldInPlace(refusal)
  return refusal
}

/** For a question that nobody but the app has asked: the shopper needn't hear of its refusal. */
export function hushRefusal(error: unknown): string | undefined {
  const refusal = refusalOf(error)
  if (refusal) dropToast(refusal)
  return refusal
}

/** For what may still turn out well: the refusal is told by whoever ends up with it. */
export function holdRefusal(error: unknown): void {
  if (hushRefusal(error)) leaveUntold(error as object)
}

/** For what the shopper doesn't wait for: faults of our own are written down, refusals are nobody's concern. */
export function noteFailure(where: string, error: unknown): void {
  if (error instanceof Error) console.error(where, error)
}
