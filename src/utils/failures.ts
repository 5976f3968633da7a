// Tells the kinds of errors apart, and shows or logs them. After a request, a `PhoneError` means that there was no
// response. A refusal is the server's response itself. Any other `Error` is a fault of the app.
import { PhoneError } from '@/kit/failure'
import { showToast } from '@/kit/feedback'
import type { ServerReply } from './request/min-request'

/**
 * Whether the server's response says that the login has ended. The request client handles this itself, such as by
 * opening the login page.
 */
export const hasLoginExpired = (response: unknown): boolean => {
  const { statusCode, code } = (response ?? {}) as Partial<ServerReply>
  return statusCode === 401 || Number(code) === 770012
}

/** Errors that were already shown. Several parts of the app may get the same error. */
const shownErrors = new WeakSet<object>()

/**
 * Shows an error to a shopper who waits for the result. The text is the server's message if there is one. Otherwise, it
 * says what the shopper can do.
 */
export function showError(error: unknown, duration?: number): void {
  const failure = Object(error)
  if (hasLoginExpired(error) || shownErrors.has(failure)) return
  shownErrors.add(failure)
  if (error instanceof PhoneError) return showToast({ title: '网络不给力，请稍后再试' })
  if (error instanceof Error) console.error(error)
  const refusal = refusalTextOf(error)
  showToast(refusal ? { title: refusal, mask: true, duration } : { title: '系统开小差了，请稍后再试' })
}

/**
 * Whether the server has refused the request. A refusal has a code, or says that the login has ended. After any other
 * error, the request may have been carried out.
 */
export const isRefusal = (error: unknown): error is Partial<ServerReply> =>
  !(error instanceof Error) && ((error as Partial<ServerReply> | null)?.code != null || hasLoginExpired(error))

/**
 * Whether a response doesn't say if the request was carried out. It may come from a gateway, or from a service that has
 * broken down.
 */
export const isResponseUnclear = (error: unknown) => !(error instanceof Error) && !isRefusal(error)

/**
 * Returns the server's message, if there is one. If the login has ended, the result is `undefined`, since the login
 * page explains that.
 */
export const refusalTextOf = (error: unknown) => (hasLoginExpired(error) ? undefined : messageOf(error))

/**
 * Returns the server's message, if there is one. If the login has ended, returns a text of the app, since the server's
 * message may be about tokens.
 */
export function messageOf(error: unknown): string | undefined {
  if (error instanceof Error) return
  if (hasLoginExpired(error)) return '请先登录'
  const { errorMessage, message, msg } = (error ?? {}) as Partial<ServerReply>
  return errorMessage || message || msg
}

/**
 * Handles an error of an action whose result the shopper doesn't wait for. Logs errors of the app and lost connections.
 * Ignores refusals and other responses of the server.
 */
export function logUnlessRefused(where: string, error: unknown): void {
  if (error instanceof Error) console.error(where, error)
}

/**
 * Handles an error after which the page can go on. The server's message is shown if there is one. Other errors go to
 * `logUnlessRefused`.
 */
export function showRefusal(where: string, error: unknown): void {
  if (refusalTextOf(error)) showError(error)
  else logUnlessRefused(where, error)
}
