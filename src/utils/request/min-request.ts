import { send } from '@/kit/http'
import { router } from '@/kit/pages'
import { hasLoginEnded } from '../failures'
import { formHasValue } from '../form-has-value'
import { joinUrl } from '../join-url'
import { loginCookie } from '../login-cookie'
import { minCache } from '../min-cache'
import { heedServerClock } from '../server-clock'
import { apiBaseUrl } from '../settings'
import { mendAnswer } from './mend-answer'
import { queryString } from './query-string'

type KitResponse = Awaited<ReturnType<typeof send>>

export interface RequestOptions {
  url?: string
  data?: object
  method?: string
  header?: Record<string, string>
  baseURL?: string
  dataType?: string
  /** "fd" sends the body form-encoded instead of as JSON. */
  contentType?: 'fd'
  /** For what changes a record: a service leaves what it isn't sent as it was, and so would an emptied field. */
  noFormHasValue?: boolean
  /** The shopper hasn't asked for it: when it tells that the login has ended, the page on screen stays. */
  isAside?: boolean
  /** Asks for the whole mall, wherever the shopper shops. */
  noStoreId?: boolean
  beforeResponse?: (response: KitResponse) => unknown
}

export interface ServerReply<T = any> {
  /** "0" is success. */
  code: string | number
  data: T
  message?: string
  errorMessage?: string
  msg?: string
  /** Not the HTTP status: 401 means that the login has ended, 500 and 100 mean failure. */
  statusCode?: number
}

type EndedLogin = (refusal: object, login?: unknown, isAside?: boolean, askedOn?: unknown) => unknown
let heedEndedLogin: EndedLogin = () => {}
/** Registers what is done when the server doesn't know the login with which something was asked. */
export function onLoginEnded(handler: EndedLogin): void {
  heedEndedLogin = handler
}
/** For answers that don't come through this client. */
export async function loginHasEnded(...asked: Parameters<EndedLogin>): Promise<never> {
  await heedEndedLogin(...asked)
  throw asked[0]
}

const isFullUrl = (text: string) => /https?:\/\/[\w.]/.test(text)

/** Leads the app to another back end while it is in the cache. */
export function accessDomain(): string | undefined {
  const domain = minCache.get('accessDomain')
  return domain && (isFullUrl(domain) ? domain : `https://${domain}`)
}

/** The services write codes now as texts, now as numbers, and an empty one means success. */
export const isSuccess = (code: unknown) => [0, 200].includes(Number(code))

/** What a call is sent with when it says nothing else; the headers always hold. */
interface RequestConfig {
  baseURL: string
  header: Record<string, string>
  method: string
  dataType: string
}
type Prepared = RequestOptions & RequestConfig & { url: string }
/** Returns what changes about the call. */
type RequestHook = (call: Prepared) => RequestOptions
type ReplyHook = (body: any) => any

export class MinRequest {
  private static prepare: RequestHook = (call) => call
  private static read: ReplyHook = (body) => body

  private config: RequestConfig = {
    baseURL: '',
    header: { 'Content-Type': 'application/json' },
    method: 'GET',
    dataType: 'json',
  }

  setConfig(change: (config: RequestConfig) => RequestConfig): void {
    this.config = change(this.config)
  }

  /** These hold for every client, not only for this one. */
  interceptors = {
    request: (hook: RequestHook = (call) => call) => void (MinRequest.prepare = hook),
    response: (hook: ReplyHook = (body) => body) => void (MinRequest.read = hook),
  }

  async request<T = any>(options: RequestOptions): Promise<ServerReply<T>> {
    const login = minCache.get('ut')
    const page = router.pages.at(-1)
    const header = { ...options.header, ...this.config.header }
    const call: Prepared = { url: '', ...this.config, ...options, header }
    const response = await send(callOf({ ...call, ...MinRequest.prepare(call) })).catch((error) => {
      console.error('options.fail====', error)
      throw MinRequest.read(error)
    })
    heedServerClock(response.header)
    if (minCache.get('ut') === login) keepSession(response.cookies) // else it is the former member's
    const body = options.beforeResponse ? options.beforeResponse(response) : response.data
    return judge(MinRequest.read(body) as ServerReply<T>, login, options.isAside, page)
  }

  private by =
    (method: string) =>
    <T = any>(url: string, data: object = {}, options: RequestOptions = {}) =>
      this.request<T>({ ...options, url, data, method })

  get = this.by('GET')
  post = this.by('POST')
  put = this.by('PUT')
  patch = this.by('PATCH')
  delete = this.by('DELETE')
}

const addressOf = ({ url, baseURL }: Prepared) =>
  url.includes('app?r=') || isFullUrl(url) ? url : joinUrl(accessDomain() ?? baseURL, url)

function callOf(call: Prepared): Parameters<typeof send>[0] {
  const { header, dataType, data = {} } = call
  const url = addressOf(call)
  const method = call.method.toUpperCase()
  const sent = { method, header, dataType, form: call.contentType === 'fd' }
  if (method !== 'GET') return { ...sent, url, data }
  const query = queryString(data)
  return { ...sent, url: query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url }
}

function fieldsOf({ url, data, noStoreId, noFormHasValue }: Prepared): object {
  const fields: { storeId?: unknown } = { ...data }
  // A search runs through all stores, unless the app is the shop of a single one. A list of stores always does.
  const isWide = url.startsWith('/search/') && minCache.get('appInfo')?.domainMode !== 2
  if (!isWide && !noStoreId && url !== '/search/frontapi/store/list') fields.storeId ||= minCache.get('store')?.storeId
  return noFormHasValue ? fields : formHasValue(fields, false)
}

function headerOf(call: Prepared): Record<string, string> {
  const form = call.contentType === 'fd' && { 'Content-Type': 'application/x-www-form-urlencoded' }
  return { ...call.header, ...form, ...loginHeader(addressOf(call)) }
}

/** The one client through which the app talks to its back end. */
export const minRequest = new MinRequest()
minRequest.setConfig((config) => ({ ...config, baseURL: apiBaseUrl }))
minRequest.interceptors.request((call) => ({ data: fieldsOf(call), header: headerOf(call) }))
minRequest.interceptors.response(mendAnswer)

/** The trade service knows its shopper by a session of its own. In a browser the cookie is kept there. */
function keepSession(cookies: string[]) {
  for (const cookie of cookies) {
    const id = cookie.includes('/frontier-trade-web') && /JSESSIONID=([^;]*)/.exec(cookie)?.[1]
    if (id) minCache.set('JSESSIONID', id)
  }
}

/** Whoever ends up with a refusal tells it: nothing is said here. */
function judge<T>(
  body: ServerReply<T>,
  login: unknown,
  isAside: boolean | undefined,
  page: unknown,
): ServerReply<T> | Promise<never> {
  if (!body) throw {} as ServerReply
  const { code, statusCode } = body
  if (statusCode !== 500 && statusCode !== 100) {
    if (hasLoginEnded(body)) return loginHasEnded(body, login, isAside, page)
    if (isSuccess(code)) return body
  }
  throw body
}

/**
 * The header that carries the login, also for uploads, which don't go through this client. It goes to the retailer's own
 * services only, never to the full address of somebody else.
 */
export function loginHeader(address: string): { cookie?: string } {
  const origin = (url: string) => new URL(url, location.href).origin
  if (origin(address) !== origin(accessDomain() ?? apiBaseUrl)) return {}
  const cookie = loginCookie((name) => minCache.get(name))
  return cookie ? { cookie } : {}
}
