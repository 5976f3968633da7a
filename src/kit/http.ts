// Sends requests: by `fetch` in a browser, and by the phone itself in the phone app. For the retailer's services, use
// the client in `src/utils/request/min-request.ts`, which adds the login.
import { writeBrowserCookies } from './cookies'
import { consumeEarlyResponse } from './early-responses'
import { PhoneError } from './failure'
import { detectNetworkReturn, rememberNetworkLoss } from './network'
import { longestWait, sendNativeRequest, type PhoneResponse } from './phone-request'
import { randomId } from './random-id'
import { Capacitor } from './shell'

interface HttpRequest {
  url: string
  method?: string
  /** Headers of the request. `cookie` contains the login. */
  header?: Record<string, string>
  /** Fields of the request's body, or the whole body as a text. */
  data?: object | string
  /** "json" (the default) parses the response if it is JSON. With any other value, the response stays as it came. */
  dataType?: string
  /** Time in ms after which the request fails if there is no response. One minute by default. */
  timeout?: number
  /** Whether the fields are sent as a form instead of as JSON. */
  form?: boolean
  /**
   * Whether a browser sends the request without any login, even if another request has just stored one in the browser's
   * cookies. Has no effect on phones.
   */
  isAnonymous?: boolean
}

interface HttpResponse {
  data: unknown
  statusCode: number
  header: Record<string, string>
  /** Cookies that the server sets, such as "a=1; Path=/". Empty in browsers, which hide them from scripts. */
  cookies: string[]
}

/** Sends a request and resolves with the response, whatever its status code. Rejects if there is no response. */
export async function send(request: HttpRequest): Promise<HttpResponse> {
  const { dataType = 'json', form, method = 'GET', timeout = longestWait } = request
  const header = {
    // Browsers repeat a request by themselves if the connection breaks. The server recognises the repetition by its
    // key.
    ...(method !== 'GET' && { 'Idempotency-Key': randomId() }),
    ...(form && { 'Content-Type': 'application/x-www-form-urlencoded' }),
    ...request.header,
  }
  const controller = new AbortController()
  const { signal } = controller
  const full = { ...request, method, header, data: bodyOf(request), signal }
  const sentAt = performance.now()
  const timer = setTimeout(() => controller.abort(), timeout)
  const response = await Promise.race([
    Capacitor.isNativePlatform() ? sendFromPhone(full) : sendFromBrowser(full),
    new Promise<never>((_, reject) => (signal.onabort = reject)),
  ])
    .catch((cause) => {
      rememberNetworkLoss()
      throw new PhoneError(signal.aborted ? 'request:fail timeout' : 'request:fail', 0, { cause })
    })
    .finally(() => clearTimeout(timer))
  detectNetworkReturn(sentAt)
  return { ...response, data: dataType === 'json' ? parseIfJson(response.data) : response.data }
}

type PreparedRequest = Required<Pick<HttpRequest, 'url' | 'method' | 'header'>> &
  Pick<HttpRequest, 'isAnonymous' | 'timeout'> & { data?: string; signal: AbortSignal }

function bodyOf({ data, form }: HttpRequest): string | undefined {
  if (typeof data !== 'object') return data
  if (!form) return JSON.stringify(data)
  const fields = Object.entries(data).filter(([, value]) => value !== undefined && value !== null)
  return new URLSearchParams(
    fields.map(([name, value]) => [name, typeof value === 'object' ? JSON.stringify(value) : String(value)]),
  ).toString()
}

/**
 * Parses a JSON text, and returns any other data unchanged. Phones have already parsed a response whose content type is
 * JSON, even if asked for its text.
 */
function parseIfJson(data: unknown): unknown {
  if (typeof data !== 'string') return data
  try {
    return JSON.parse(data)
  } catch {
    return data
  }
}

async function sendFromBrowser({
  url,
  method,
  header,
  data,
  isAnonymous,
  signal,
}: PreparedRequest): Promise<HttpResponse> {
  const { cookie, ...headers } = header
  if (cookie) writeBrowserCookies(url, cookie)
  // Leaves out the browser's cookies if the request has no login. Otherwise, the browser would add an old login by
  // itself.
  const credentials = !isAnonymous && (cookie || !document.cookie) ? 'same-origin' : 'omit'
  const early = method === 'GET' ? consumeEarlyResponse<Response>(url) : undefined
  const response = await (early ?? fetch(url, { method, headers, body: data, credentials, signal }))
  const text = await response.text()
  return { data: text, statusCode: response.status, header: Object.fromEntries(response.headers), cookies: [] }
}

async function sendFromPhone(request: PreparedRequest): Promise<HttpResponse> {
  const early = request.method === 'GET' ? consumeEarlyResponse<PhoneResponse>(request.url) : undefined
  const { data, status, headers } = await (early ?? sendNativeRequest(request))
  return { data, statusCode: status, header: headers, cookies: cookiesOf(headers) }
}

/** Returns the cookies of a response. Phones join them with commas, which also occur in the cookies' dates. */
export function cookiesOf(header: Record<string, string>): string[] {
  const name = Object.keys(header).find((key) => key.toLowerCase() === 'set-cookie')
  return name ? header[name].split(/,\s*(?=[^;,\s]+=)/) : []
}
