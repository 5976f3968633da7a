import { saveIphoneLoginCookie } from './cookies'
import { Capacitor } from './shell'

/** Default time in ms after which a request without a response fails. */
export const longestWait = 60_000

interface PhoneRequest {
  url: string
  method?: string
  /** Headers of the request. `cookie` contains the login. */
  header?: Record<string, string>
  data?: string
  /** Time in ms after which a request without a response fails. */
  timeout?: number
}

export interface PhoneResponse {
  /** Parsed data if the response's content type is JSON, otherwise text. */
  data: unknown
  status: number
  headers: Record<string, string>
}

/**
 * Sends a request by the phone itself. The web view would block responses of other servers (CORS), and hide their
 * cookies.
 */
export async function sendNativeRequest({
  url,
  method = 'GET',
  header = {},
  data,
  timeout = longestWait,
}: PhoneRequest) {
  saveIphoneLoginCookie(url, header.cookie)
  return Capacitor.nativePromise<PhoneResponse>('CapacitorHttp', 'request', {
    url,
    method,
    headers: header,
    data,
    connectTimeout: timeout,
    readTimeout: timeout,
    responseType: 'text',
  })
}
