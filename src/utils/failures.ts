import { PhoneError } from '@/kit/failure'
import { showToast } from '@/kit/feedback'
import type { ServerReply } from './request/min-request'

/** The server knows the member no more: the request client has led the shopper to the login. */
export const hasLoginEnded = (answer: unknown): boolean => {
  const { statusCode, code } = (answer ?? {}) as Partial<ServerReply>
  return statusCode === 401 || Number(code) === 770012
}

/** Each error is told once, however many end up with it. */
const told = new WeakSet<object>()

/** Where a call ends that the shopper waits for and that has failed: in the server's own words, or with what to do next. */
export function tellFailure(error: unknown, duration?: number): void {
  const failure = Object(error)
  if (hasLoginEnded(error) || told.has(failure)) return
  told.add(failure)
  if (error instanceof PhoneError) return showToast({ title: '网络不给力，请稍后再试' })
  if (error instanceof Error) console.error(error)
  const refusal = refusalOf(error)
  showToast(refusal ? { title: refusal, mask: true, duration } : { title: '系统开小差了，请稍后再试' })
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

/** For what the shopper doesn't wait for: faults of our own are written down, refusals are nobody's concern. */
export function noteFailure(where: string, error: unknown): void {
  if (error instanceof Error) console.error(where, error)
}

/** For what a page goes on without, though the server's words matter to the shopper. */
export function tellRefusal(where: string, error: unknown): void {
  if (refusalOf(error)) tellFailure(error)
  else noteFailure(where, error)
}
