/*
 * Carries out the web requests that the app hands to the phone, using Node's HTTPS client in place
 * of the phone's. A request goes through `send`, which merges the headers, adds stored cookies,
 * encodes the body, connects to the sandbox on `localhost`, stores new cookies and finally decodes
 * the response. The cookie list is shared by all requests of one `createWebRequests` call, so each
 * phone has its own. Where Android and iPhone differ, in cookies, header names and broken JSON,
 * `isApple` decides.
 */
import { Agent, request, type RequestOptions } from 'node:https'
import type { IncomingMessage } from 'node:http'
import { text as readText, buffer as readBytes } from 'node:stream/consumers'
import type { Platform } from './native-sources'

export interface WebRequest {
  url: string
  method?: string
  headers?: Record<string, string>
  data?: unknown
  dataType?: string
  responseType?: string
  readTimeout?: number
}

interface FormPart {
  type: 'string' | 'base64File'
  key: string
  value: string
  contentType?: string
  fileName?: string
}

/**
 * `url` holds the host and the path for which the cookie is valid, not the address that set it.
 */
interface Cookie {
  url: URL
  name: string
  value: string
}

/** Accepts the certificate that the sandbox has created itself. */
const agent = new Agent({ keepAlive: true, rejectUnauthorized: false })

/**
 * Sends a request. If the server closes a reused connection at that moment, the request is sent again, as on a phone.
 */
function sendRequest(address: URL, options: RequestOptions, body?: string | Buffer): Promise<IncomingMessage> {
  return new Promise((resolve, reject) => {
    const clientRequest = request(address, options, resolve)
    // Node merely reports a timeout and leaves the request open. Destroying it raises the error
    // that rejects the promise.
    clientRequest.on('timeout', () => clientRequest.destroy(new Error('timeout')))
    // A retry is limited to a reused connection that was reset. The body is a string or a buffer
    // rather than a stream, so it can be sent a second time.
    clientRequest.on('error', (error: NodeJS.ErrnoException) =>
      clientRequest.reusedSocket && error.code === 'ECONNRESET'
        ? resolve(sendRequest(address, options, body))
        : reject(error),
    )
    clientRequest.end(body)
  })
}

export type WebRequests = ReturnType<typeof createWebRequests>

/** Sends requests as a phone does: outside of the web view, and with cookies of its own. */
export function createWebRequests(platform: Platform, port: number, storyHeaders: Record<string, string>) {
  const isApple = platform === 'ios'
  let cookies: Cookie[] = []

  const cookiesFor = ({ host, pathname }: URL) =>
    cookies.filter(({ url }) => url.host === host && pathname.startsWith(url.pathname))

  function storeCookie(address: URL, text: string) {
    const [, name, value] = /^\s*([^=]+)=([^;]*)/.exec(text)!
    const url = new URL(/;\s*path=([^;]*)/i.exec(text)?.[1] || '/', address)
    cookies = cookies.filter((existing) => existing.name !== name || existing.url.href !== url.href)
    if (value) cookies.push({ url, name, value })
  }

  /**
   * Returns the cookies for a request. Android adds its own cookies to the app's header, an iPhone replaces the header.
   */
  function cookieHeader(address: URL, ownCookies?: string) {
    // With `a=1` from the app and `b=2` stored, Android sends `a=1; b=2` and an iPhone sends
    // `b=2`. If nothing is stored, the app's own header remains on both.
    const storedCookies = cookiesFor(address).map(({ name, value }) => `${name}=${value}`)
    if (isApple && storedCookies.length) return storedCookies.join('; ')
    return [ownCookies, ...storedCookies].filter(Boolean).join('; ')
  }

  async function send({ url, method = 'GET', headers = {}, readTimeout, ...call }: WebRequest) {
    const address = new URL(url)
    // The connection goes to `localhost`, so the `host` header is what tells the server which host
    // the app meant. Names are put in lower case below, so that the app's headers override the
    // story's and `header.cookie` is found however the app spells it.
    const header: Record<string, string> = { ...storyHeaders, host: address.host }
    for (const [name, value] of Object.entries(headers)) header[name.toLowerCase()] = String(value)
    const cookie = cookieHeader(address, header.cookie)
    if (cookie) header.cookie = cookie
    // Must come before the request is sent, since `bodyOf` may change the content type in
    // `header`.
    const body = /^(GET|HEAD)$/i.test(method) ? undefined : await bodyOf(call, header)
    const options = { hostname: 'localhost', port, method, headers: header, agent, timeout: readTimeout }
    const response = await sendRequest(address, options, body)
    for (const text of response.headers['set-cookie'] ?? []) storeCookie(address, text)
    // Node gives header names in lower case. For Android, `content-type` becomes `Content-Type`,
    // while an iPhone keeps the lower case. Repeated headers are joined into one string.
    return {
      status: response.statusCode,
      url,
      headers: Object.fromEntries(
        Object.entries(response.headers).map(([name, value]) => [
          isApple ? name : name.replace(/\b[a-z]/g, (letter) => letter.toUpperCase()),
          [value].flat().join(', '),
        ]),
      ),
      data: await dataOf(response, call.responseType),
    }
  }

  /** Returns a response's data. JSON is always parsed, whatever `responseType` says. */
  async function dataOf(response: IncomingMessage, responseType = 'text') {
    if (!/json/.test(response.headers['content-type'] ?? '') && responseType !== 'json')
      return /^(blob|arraybuffer)$/.test(responseType)
        ? (await readBytes(response)).toString('base64')
        : readText(response)
    const text = await readText(response)
    try {
      return JSON.parse(text)
    } catch {
      // On broken JSON, an iPhone gives an error text as the data, whereas Android passes on the
      // raw text.
      return isApple ? 'The data couldn’t be read because it isn’t in the correct format.' : text
    }
  }

  return {
    send,
    setCookie: (url: string, text: string) => storeCookie(new URL(url), text),
    clearCookies: () => void (cookies = []),
    cookies: () => cookies.map(({ name, value }) => `${name}=${value}`),
  }
}

/** Returns a request's body. Phones send no body without a content type. */
async function bodyOf({ data, dataType }: Partial<WebRequest>, header: Record<string, string>) {
  if (!header['content-type'] || data === undefined) return
  if (dataType === 'file') return Buffer.from(String(data), 'base64')
  if (dataType !== 'formData') return typeof data === 'string' ? data : JSON.stringify(data)
  const form = new FormData()
  for (const { type, key, value, contentType, fileName } of data as FormPart[])
    if (type === 'string') form.append(key, value)
    else form.append(key, new Blob([Buffer.from(value, 'base64')], { type: contentType }), fileName)
  // `Response` encodes the form and picks the boundary between its parts. The header has to name
  // the same boundary, so it replaces the app's content type.
  const encoded = new Response(form)
  header['content-type'] = encoded.headers.get('content-type')!
  return Buffer.from(await encoded.arrayBuffer())
}
