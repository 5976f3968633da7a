import { sendNativeRequest, type PhoneResponse } from './phone-request'
import { Capacitor } from './shell'

type EarlyResponse = Response | PhoneResponse

/**
 * Responses to early requests, by the addresses of these requests. A script in index.html sends the requests while the
 * app's own script is still loading, so that the home page appears earlier. Both scripts share the responses through
 * `window`.
 */
const responses = ((window as { earlyResponses?: Map<string, Promise<EarlyResponse>> }).earlyResponses ??= new Map())

function responseKeyOf(requestUrl: string) {
  const url = new URL(requestUrl, location.href)
  url.searchParams.sort()
  return url.href
}

/**
 * Sends a request before the app's own script is loaded. Resolves with the response's data, or with `undefined` if the
 * request fails. The app later gets the error from `consumeEarlyResponse`.
 */
export async function sendEarlyRequest(url: string, cookie?: string): Promise<any> {
  const pending: Promise<EarlyResponse> = Capacitor.isNativePlatform()
    ? sendNativeRequest({ url, header: cookie ? { cookie } : {} })
    : fetch(url, { credentials: cookie ? 'same-origin' : 'omit' })
  responses.set(responseKeyOf(url), pending)
  setTimeout(() => responses.delete(responseKeyOf(url)), 10_000) // an early response is out of date after 10 seconds
  try {
    const response = await pending
    return response instanceof Response ? await response.clone().json() : response.data
  } catch {
    return undefined
  }
}

/**
 * Returns the early response for an address, if there is any. Each response is handed out once. It is a `PhoneResponse`
 * on phones, and a `Response` in browsers.
 */
export function consumeEarlyResponse<Kind extends EarlyResponse>(url: string): Promise<Kind> | undefined {
  const response = responses.get(responseKeyOf(url))
  responses.delete(responseKeyOf(url))
  return response as Promise<Kind> | undefined
}
