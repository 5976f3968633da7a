// Client for the retailer's services. It adds the login to each request and the chosen store to most (`fieldsToSend`),
// and corrects each response (`normalizeResponse`). If a service refuses a request, the client throws the response. The
// caller shows its message.
import { send } from '@/kit/http'
import { router } from '@/kit/pages'
import { hasLoginExpired } from '../failures'
import { formHasValue } from '../form-has-value'
import { joinUrl } from '../join-url'
import { loginCookieText } from '../login-cookie'
import { minCache } from '../min-cache'
import { syncWithServerClock } from '../server-clock'
import { apiBaseUrl } from '../settings'
import { normalizeResponse } from './normalize-response'
import { queryString } from './query-string'

type KitResponse = Awaited<ReturnType<typeof send>>

export interface RequestOptions {
  url?: string
  data?: object
  method?: string
  header?: Record<string, string>
  baseURL?: string
  dataType?: string
  /** Time in ms after which the request fails if there is no response. One minute by default. */
  timeout?: number
  /** With "fd", the body is sent as a form instead of as JSON. */
  contentType?: 'fd'
  /**
   * Whether empty fields are sent as well. Requests that change a record need this: a service keeps the old value of a
   * field that it doesn't receive.
   */
  noFormHasValue?: boolean
  /**
   * Whether the app sends the request by itself, not for an action of the shopper. If the response says that the login
   * has ended, the page on screen stays open. Exception: a members' page that isn't rendered yet leads to the login.
   */
  isAside?: boolean
  /** Whether the request is for the whole mall, even if a store is chosen. */
  noStoreId?: boolean
  beforeResponse?: (response: KitResponse) => unknown
}

export interface ServerReply<T = any> {
  /** "0" means success. `isSuccess` knows the other values. */
  code: string | number
  data: T
  message?: string
  errorMessage?: string
  msg?: string
  /**
   * Status within the response's data, not the HTTP status. 401 means that the login has ended, 500 and 100 that the
   * request has failed.
   */
  statusCode?: number
}

type ExpiredLoginHandler = (refusal: object, login?: unknown, isAside?: boolean, requestPage?: unknown) => unknown
let handleExpiredLogin: ExpiredLoginHandler = () => {}
/** Registers the function that is called when the server no longer accepts the login of a request. */
export function onLoginExpired(handler: ExpiredLoginHandler): void {
  handleExpiredLogin = handler
}
/**
 * Handles a response which says that the login has ended, and then throws that response. Exported for requests that
 * don't go through this client, such as uploads.
 */
export async function throwExpiredLogin(...args: Parameters<ExpiredLoginHandler>): Promise<never> {
  await handleExpiredLogin(...args)
  throw args[0]
}

const isFullUrl = (text: string) => /https?:\/\/[\w.]/.test(text)

/**
 * Returns the address of another back end, if the cache contains one. The app then uses that back end instead of its
 * usual one.
 */
export function accessDomain(): string | undefined {
  const domain = minCache.get('accessDomain')
  return domain && (isFullUrl(domain) ? domain : `https://${domain}`)
}

/**
 * Whether the code of a response means success: 0, 200, null or an empty text. Services send it as a number or as a
 * text.
 */
export const isSuccess = (code: unknown) => [0, 200].includes(Number(code))

/** Default settings of a request. Each request can change them, but can't replace the default headers. */
interface RequestConfig {
  baseURL: string
  header: Record<string, string>
  method: string
  dataType: string
}
type Prepared = RequestOptions & RequestConfig & { url: string }
/** Returns the options that are changed in a request, just before it is sent. */
type RequestHook = (call: Prepared) => RequestOptions
type ResponseHook = (body: any) => any

export class MinRequest {
  private static changeRequest: RequestHook = (call) => call
  private static changeResponse: ResponseHook = (body) => body

  private config: RequestConfig = {
    baseURL: '',
    header: { 'Content-Type': 'application/json' },
    method: 'GET',
    dataType: 'json',
  }

  setConfig(change: (config: RequestConfig) => RequestConfig): void {
    this.config = change(this.config)
  }

  /**
   * `request` sets the function that changes every request, and `response` the one that changes every response. The new
   * function replaces the earlier one, and applies to all clients, not only to this one.
   */
  interceptors = {
    request: (hook: RequestHook = (call) => call) => void (MinRequest.changeRequest = hook),
    response: (hook: ResponseHook = (body) => body) => void (MinRequest.changeResponse = hook),
  }

  async request<T = any>(options: RequestOptions): Promise<ServerReply<T>> {
    const login = minCache.get('ut')
    const page = router.pages.at(-1)
    const header = { ...options.header, ...this.config.header }
    const call: Prepared = { url: '', ...this.config, ...options, header }
    const response = await send(toKitRequest({ ...call, ...MinRequest.changeRequest(call) })).catch((error) => {
      console.error('options.fail====', error)
      throw MinRequest.changeResponse(error)
    })
    syncWithServerClock(response.header)
    if (minCache.get('ut') === login) saveSessionCookie(response.cookies) // after a new login, the session in this response belongs to the old login
    const body = options.beforeResponse ? options.beforeResponse(response) : response.data
    return resolveOrReject(MinRequest.changeResponse(body) as ServerReply<T>, login, options.isAside, page)
  }

  private requestWith =
    (method: string) =>
    <T = any>(url: string, data: object = {}, options: RequestOptions = {}) =>
      this.request<T>({ ...options, url, data, method })

  get = this.requestWith('GET')
  post = this.requestWith('POST')
  put = this.requestWith('PUT')
  patch = this.requestWith('PATCH')
  delete = this.requestWith('DELETE')
}

const fullUrlOf = ({ url, baseURL }: Prepared) =>
  url.includes('app?r=') || isFullUrl(url) ? url : joinUrl(accessDomain() ?? baseURL, url)

function toKitRequest(call: Prepared): Parameters<typeof send>[0] {
  const { header, dataType, timeout, data = {} } = call
  const url = fullUrlOf(call)
  const method = call.method.toUpperCase()
  const sent = { method, header, dataType, timeout, form: call.contentType === 'fd' }
  if (method !== 'GET') return { ...sent, url, data }
  const query = queryString(data)
  return { ...sent, url: query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url }
}

function fieldsToSend({ url, data, noStoreId, noFormHasValue }: Prepared): object {
  const fields: { storeId?: unknown } = { ...data }
  // Adds the chosen store to the request, except to the list of stores and, in the app of the whole mall, to searches.
  const isWide = url.startsWith('/search/') && minCache.get('appInfo')?.domainMode !== 2
  if (!isWide && !noStoreId && url !== '/search/frontapi/store/list') fields.storeId ||= minCache.get('store')?.storeId
  return noFormHasValue ? fields : formHasValue(fields, false)
}

function headerToSend(call: Prepared): Record<string, string> {
  const form = call.contentType === 'fd' && { 'Content-Type': 'application/x-www-form-urlencoded' }
  return { ...call.header, ...form, ...loginHeader(fullUrlOf(call)) }
}

/** The client by which the app's own code calls the back end. */
export const minRequest = new MinRequest()
minRequest.setConfig((config) => ({ ...config, baseURL: apiBaseUrl }))
minRequest.interceptors.request((call) => ({ data: fieldsToSend(call), header: headerToSend(call) }))
minRequest.interceptors.response(normalizeResponse)

/**
 * Stores the session by which the trade service knows the shopper. Browsers do this themselves, so `cookies` is empty
 * there.
 */
function saveSessionCookie(cookies: string[]) {
  for (const cookie of cookies) {
    const id = cookie.includes('/frontier-trade-web') && /JSESSIONID=([^;]*)/.exec(cookie)?.[1]
    if (id) minCache.set('JSESSIONID', id)
  }
}

/** Returns a successful response, and throws any other one. Shows no message, since the caller does that. */
function resolveOrReject<T>(
  body: ServerReply<T>,
  login: unknown,
  isAside: boolean | undefined,
  page: unknown,
): ServerReply<T> | Promise<never> {
  if (!body) throw {} as ServerReply
  const { code, statusCode } = body
  if (statusCode !== 500 && statusCode !== 100) {
    if (hasLoginExpired(body)) return throwExpiredLogin(body, login, isAside, page)
    if (isSuccess(code)) return body
  }
  throw body
}

/**
 * Returns the header that carries the login. Only the retailer's own services get it: for any other address, the result
 * is empty. Uploads use this function as well, since they don't go through this client.
 */
export function loginHeader(requestUrl: string): { cookie?: string } {
  const origin = (url: string) => new URL(url, location.href).origin
  if (origin(requestUrl) !== origin(accessDomain() ?? apiBaseUrl)) return {}
  const cookie = loginCookieText((name) => minCache.get(name))
  return cookie ? { cookie } : {}
}
