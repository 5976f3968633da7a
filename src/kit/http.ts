import { putCookies } from './cookies'
import { takeEarlyAnswer } from './early-answers'
import { PhoneError } from './failure'
import { noteAnswer, noteLoss } from './network'
import { requestFromPhone, type PhoneReply } from './phone-request'
import { Capacitor } from './shell'

interface HttpRequest {
  url: string
  method?: string
  /** `cookie` carries the login. */
  header?: Record<string, string>
  /** The body's fields, or its finished text. */
  data?: object | string
  /** "json" reads the reply as JSON where it is JSON; anything else leaves the text. */
  dataType?: string
  timeout?: number
  /** Sends the fields as a form instead of as JSON. */
  form?: boolean
  /** Carries no login, not even one that another request puts into the browser in the same moment. */
  isAnonymous?: boolean
}

interface HttpReply {
  data: unknown
  statusCode: number
  header: Record<string, string>
  /** The texts of the cookies that the server sets; a browser keeps them to itself. */
  cookies: string[]
}

/** Resolves with every answer, whatever its status; rejects when there is none. */
export async function send(request: HttpRequest): Promise<HttpReply> {
  const { dataType = 'json', form } = request
  const header = { ...(form && { 'Content-Type': 'application/x-www-form-urlencoded' }), ...request.header }
  const full = { timeout: 60_000, method: 'GET', ...request, header, data: bodyOf(request) }
  const askedAt = performance.now()
  const reply = await (Capacitor.isNativePlatform() ? sendFromPhone(full) : sendFromBrowser(full)).catch((error) => {
    noteLoss()
    throw error
  })
  noteAnswer(askedAt)
  return { ...reply, data: dataType === 'json' ? readJson(reply.data) : reply.data }
}

type Prepared = Required<Pick<HttpRequest, 'url' | 'method' | 'header' | 'timeout'>> &
  Pick<HttpRequest, 'isAnonymous'> & { data?: string }

function bodyOf({ data, form }: HttpRequest): string | undefined {
  if (typeof data !== 'object') return data
  if (!form) return JSON.stringify(data)
  const fields = Object.entries(data).filter(([, value]) => value !== undefined && value !== null)
  return new URLSearchParams(
    fields.map(([name, value]) => [name, typeof value === 'object' ? JSON.stringify(value) : String(value)]),
  ).toString()
}

/** Phones hand over as an object what calls itself JSON, whatever they are asked for. */
function readJson(data: unknown): unknown {
  if (typeof data !== 'string') return data
  try {
    return JSON.parse(data)
  } catch {
    return data
  }
}

async function sendFromBrowser({ url, method, header, data, timeout, isAnonymous }: Prepared): Promise<HttpReply> {
  const { cookie, ...headers } = header
  if (cookie) putCookies(url, cookie)
  // What is asked without a login must not carry the one that the browser still holds.
  const credentials = !isAnonymous && (cookie || !document.cookie) ? 'same-origin' : 'omit'
  const controller = new AbortController()
  const timer = setTimeout(() => controller.abort(), timeout)
  try {
    const early = method === 'GET' ? takeEarlyAnswer<Response>(url) : undefined
    const reply = await (early ?? fetch(url, { method, headers, body: data, credentials, signal: controller.signal }))
    const text = await reply.text()
    return { data: text, statusCode: reply.status, header: Object.fromEntries(reply.headers), cookies: [] }
  } catch (cause) {
    throw new PhoneError(controller.signal.aborted ? 'request:fail timeout' : 'request:fail', 0, { cause })
  } finally {
    clearTimeout(timer)
  }
}

async function sendFromPhone(request: Prepared): Promise<HttpReply> {
  try {
    const early = request.method === 'GET' ? takeEarlyAnswer<PhoneReply>(request.url) : undefined
    const { data, status, headers } = await (early ?? requestFromPhone(request))
    return { data, statusCode: status, header: headers, cookies: cookiesOf(headers) }
  } catch (cause) {
    throw new PhoneError('request:fail', 0, { cause })
  }
}

/** Phones join the cookies of one answer with commas, which also stand in their dates. */
export function cookiesOf(header: Record<string, string>): string[] {
  const name = Object.keys(header).find((key) => key.toLowerCase() === 'set-cookie')
  return name ? header[name].split(/,\s*(?=[^;,\s]+=)/) : []
}
