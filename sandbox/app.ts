import { randomBytes } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import type { HttpBindings } from '@hono/node-server'
import { Hono, type Context, type HonoRequest } from 'hono'
import { compress } from 'hono/compress'
import { cors } from 'hono/cors'
import {
  controlRoutes,
  wantsAlternatives,
  logResponse,
  logRequest,
  storyNameOf,
  consumePlannedResponse,
} from './control'
import { liveFilmRoutes } from './live/films'
import { operatorRoutes } from './operator'
import { pictureRoutes } from './pictures'
import { cookiesOf, isSentByScript, readBody, readQuery, addPictureOrigin } from './request'
import { chatLinePath, chatPagePath } from './services/chat'
import { findHandler, toAlternativeResponse, Refusal, ResponseFields, type Call } from './service'
import * as world from './world'

type Env = { Bindings: Partial<HttpBindings> }

/**
 * Handles all requests except those for the app's own files, which `main.ts` sends. Unit tests call `app.request(path)`
 * without opening a port.
 */
export const app = new Hono<Env>({ strict: false })

app.use(compress())
if (process.env.NODE_ENV !== 'production' || process.env.SANDBOX_CONTROL) {
  // Refuses requests from other websites, since the calls below `/sandbox/` can change or reset all records.
  app.use('/sandbox/*', async (c, next) => {
    const from = c.req.header('origin')
    return from && from !== new URL(c.req.url).origin ? c.text('Forbidden', 403) : next()
  })
  app.route('/sandbox/control', controlRoutes)
  app.route('/sandbox', operatorRoutes)
}
app.route('/sandbox-img/live', liveFilmRoutes)
app.route('/sandbox-img', pictureRoutes)
app.use(chatLinePath, cors()) // the chat's frame has no origin
app.all('*', handleRequest)

/**
 * Returns the path under which a request's service is registered. All calls of the mini-games have the path `/app`, so
 * their parameter `r` is added to it.
 */
function servicePathOf({ pathname, searchParams }: URL) {
  const path = pathname.replace(/\/{2,}/g, '/')
  return path === '/app' ? `${path}?r=${searchParams.get('r')}` : path
}

async function handleRequest(c: Context<Env>) {
  const url = new URL(c.req.url)
  const cookies = cookiesOf(c.req)
  const query = readQuery(url)
  const path = servicePathOf(url)
  const token = isSentByScript(c.req) || path === chatPagePath ? cookies.get('ut') : undefined
  const body = await readBody(c.req, url.origin).catch(() => undefined)
  if (!body) return c.json({ code: '1', message: '请求内容无法读取' }, 400)
  const story = storyNameOf(c.req.raw.headers)
  const request = logRequest({
    method: c.req.method,
    path,
    cookies: [...cookies.keys()],
    hasUt: cookies.has('ut'),
    query,
    body,
    story,
  })

  const plan = consumePlannedResponse(request)
  if (plan?.delay) await wait(plan.delay)
  if (plan?.fails) return breakConnection(c)
  if (plan?.reply !== undefined) {
    const responseText = JSON.stringify(plan.reply)
    logResponse(request, responseText)
    return new Response(responseText, { status: plan.status, headers: responseHeaders() })
  }

  // Sets the session cookie by which the retailer's trade service recognises visitors. The sandbox itself doesn't need
  // it.
  if (path.startsWith('/frontier-trade-web/') && !cookies.has('JSESSIONID'))
    c.header('set-cookie', `JSESSIONID=${randomBytes(16).toString('hex')}; Path=/frontier-trade-web; HttpOnly`)

  world.closeOverdueReturns()
  world.bringAllOrdersUpToDate()
  const member = world.memberBySession(token)
  const ip = (c.env?.incoming?.socket.remoteAddress ?? '').replace('::ffff:', '').replace('::1', '127.0.0.1')
  const call = { query, body, member, token, ip, origin: url.origin }
  const response = await respondOnce(c.req, path, call).catch((error) => {
    console.error(`${c.req.method} ${path}`, error)
    return JSON.stringify({ code: '500', statusCode: 500, message: '系统开小差了，请稍后再试' })
  })
  world.saveTablesSoon()
  if (response instanceof Response) return response.clone()
  logResponse(request, response)
  return c.body(response, 200, responseHeaders())
}

const responsesByKey = new Map<string, ReturnType<typeof respond>>()

/**
 * Handles requests with the same `Idempotency-Key` only once, and returns the same response to all of them. Browsers
 * repeat a request with its key if the connection breaks, maybe while the first one is still being handled. After an
 * error in the service, a repetition is handled anew.
 */
function respondOnce(request: HonoRequest, path: string, call: Call) {
  const key = request.header('idempotency-key')
  if (!key) return respond(request, path, call)
  const keyOfLogin = `${call.token} ${key}`
  const known = responsesByKey.get(keyOfLogin)
  if (known) return known
  const response = respond(request, path, call)
  responsesByKey.set(keyOfLogin, response)
  const forget = () => responsesByKey.delete(keyOfLogin)
  response.catch(forget)
  setTimeout(forget, 10 * world.minute).unref()
  return response
}

async function respond({ method, raw }: HonoRequest, path: string, call: Call) {
  const response = await callService(method, path, call)
  if (response instanceof Response) return response
  const sentResponse = wantsAlternatives(raw.headers)
    ? await toAlternativeResponse(method, path, response, call)
    : response
  return addPictureOrigin(JSON.stringify(sentResponse, makeEmptyValueReplacer()), call.origin)
}

const emptyValues = [null, '', undefined]
let nextEmptyValue = 0
const isEmptyValue = (value: unknown) => value == null || value === '' || (Array.isArray(value) && !value.length)

/**
 * Returns a replacer for `JSON.stringify` that writes empty values, including empty lists, by turns as `null`, as ""
 * and not at all, since real services send all three. Only shopper stories use it.
 */
function makeEmptyValueReplacer() {
  if (!process.env.SANDBOX_NULLS) return
  const settings = new WeakSet<object>() // settings of retailer-made pages, whose empty values stay as they are
  return function (this: object, name: string, value: unknown) {
    if (settings.has(this) || name === 'templateVariable') {
      if (value && typeof value === 'object') settings.add(value)
    } else if (isEmptyValue(value) && !Array.isArray(this)) return emptyValues[nextEmptyValue++ % emptyValues.length]
    return value
  }
}

/** `date` is the sandbox's own time, since phones set their countdowns by it. */
const responseHeaders = () => ({ 'content-type': 'application/json', date: new Date(world.now()).toUTCString() })

async function callService(method: string, path: string, call: Call) {
  try {
    const handler = await findHandler(method, path)
    if (!handler) {
      console.warn(`The sandbox has no service for ${method} ${path}`)
      return { code: '404', message: `沙盒没有此接口：${method} ${path}` }
    }
    const data = await handler(call)
    if (data instanceof Response) return data
    return data instanceof ResponseFields ? { code: '0', ...data.fields } : { code: '0', data: data ?? null }
  } catch (error) {
    if (error instanceof Refusal) return error.response
    throw error
  }
}

/**
 * Sends a response with two contradictory `content-length` headers, which browsers report as a network error. If the
 * connection merely closed, browsers would quietly send the request again.
 */
function breakConnection(c: Context<Env>) {
  c.env?.incoming?.socket.end('HTTP/1.1 502 Bad Gateway\r\ncontent-length: 1\r\ncontent-length: 2\r\n\r\n')
  return c.body(null, 502)
}
