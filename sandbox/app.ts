import { randomBytes } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import type { HttpBindings } from '@hono/node-server'
import { Hono, type Context } from 'hono'
import { compress } from 'hono/compress'
import { control, hearsOther, logAnswer, logRequest, storyOf, takePlanned } from './control'
import { liveFilms } from './live/films'
import { operator } from './operator'
import { pictures } from './pictures'
import { cookiesOf, isAskedByApp, readBody, readQuery, withOrigin } from './request'
import { chatPage } from './services/chat'
import { findAnswer, otherwise, Refusal, Reply, type Call } from './service'
import * as world from './world'

type Env = { Bindings: Partial<HttpBindings> }

/** All that the app finds on its server but itself. `app.request(path)` answers without a port. */
export const app = new Hono<Env>({ strict: false })

app.use(compress())
if (process.env.NODE_ENV !== 'production' || process.env.SANDBOX_CONTROL) {
  // Pages of other sites must not press these buttons.
  app.use('/sandbox/*', async (c, next) => {
    const from = c.req.header('origin')
    return from && from !== new URL(c.req.url).origin ? c.text('Forbidden', 403) : next()
  })
  app.route('/sandbox/control', control)
  app.route('/sandbox', operator)
}
app.route('/sandbox-img/live', liveFilms)
app.route('/sandbox-img', pictures)
app.all('*', answerCall)

/** The games' server has one path for all that it does, and says what in `r`. */
function pathOf({ pathname, searchParams }: URL) {
  const path = pathname.replace(/\/{2,}/g, '/')
  return path === '/app' ? `${path}?r=${searchParams.get('r')}` : path
}

async function answerCall(c: Context<Env>) {
  const url = new URL(c.req.url)
  const cookies = cookiesOf(c.req)
  const query = readQuery(url)
  const path = pathOf(url)
  const token = isAskedByApp(c.req) || path === chatPage ? cookies.get('ut') : undefined
  const body = await readBody(c.req, url.origin).catch(() => undefined)
  if (!body) return c.json({ code: '1', message: '请求内容无法读取' }, 400)
  const story = storyOf(c.req.raw.headers)
  const request = logRequest({
    method: c.req.method,
    path,
    cookies: [...cookies.keys()],
    hasUt: cookies.has('ut'),
    query,
    body,
    story,
  })

  const plan = takePlanned(request)
  if (plan?.delay) await wait(plan.delay)
  if (plan?.fails) return breakOff(c)
  if (plan?.reply !== undefined) {
    const answer = JSON.stringify(plan.reply)
    logAnswer(request, answer)
    return new Response(answer, { status: plan.status, headers: replyHeaders() })
  }

  // The trade service knows its visitors by a cookie of its own.
  if (path.startsWith('/frontier-trade-web/') && !cookies.has('JSESSIONID'))
    c.header('set-cookie', `JSESSIONID=${randomBytes(16).toString('hex')}; Path=/frontier-trade-web; HttpOnly`)

  world.endUnsentReturns()
  world.endUnpaidOrders()
  const member = world.memberBySession(token)
  const ip = (c.env?.incoming?.socket.remoteAddress ?? '').replace('::ffff:', '').replace('::1', '127.0.0.1')
  const call = { query, body, member, token, ip, origin: url.origin, world }
  const reply = await replyTo(c.req.method, path, call)
  world.saveSoon()
  if (reply instanceof Response) return reply
  const heard = hearsOther(c.req.raw.headers) ? await otherwise(c.req.method, path, reply, call) : reply
  const answer = withOrigin(JSON.stringify(heard, sayingNothing()), url.origin)
  logAnswer(request, answer)
  return c.body(answer, 200, replyHeaders())
}

const waysToSayNothing = [null, '', undefined]
let turn = 0
const isNothing = (value: unknown) => value == null || value === '' || (Array.isArray(value) && !value.length)

/** The stories hear each way in which services say that there is nothing, in turn: no page may lean on one of them. */
function sayingNothing() {
  if (!process.env.SANDBOX_NULLS) return
  const settings = new WeakSet<object>() // what is empty there was set so
  return function (this: object, name: string, value: unknown) {
    if (settings.has(this) || name === 'templateVariable') {
      if (value && typeof value === 'object') settings.add(value)
    } else if (isNothing(value) && !Array.isArray(this)) return waysToSayNothing[turn++ % waysToSayNothing.length]
    return value
  }
}

/** Phones set their countdowns by the answers' date. */
const replyHeaders = () => ({ 'content-type': 'application/json', date: new Date(world.now()).toUTCString() })

async function replyTo(method: string, path: string, call: Call) {
  try {
    const answer = await findAnswer(method, path)
    if (!answer) {
      console.warn(`The sandbox has no service for ${method} ${path}`)
      return { code: '404', message: `沙盒没有此接口：${method} ${path}` }
    }
    const data = await answer(call)
    if (data instanceof Response) return data
    return data instanceof Reply ? { code: '0', ...data.fields } : { code: '0', data: data ?? null }
  } catch (error) {
    if (error instanceof Refusal) return error.reply
    console.error(`${method} ${path}`, error)
    return { code: '500', statusCode: 500, message: '系统开小差了，请稍后再试' }
  }
}

/** Browsers quietly ask again when a kept connection just closes. At a head that contradicts itself they give up. */
function breakOff(c: Context<Env>) {
  c.env?.incoming?.socket.end('HTTP/1.1 502 Bad Gateway\r\ncontent-length: 1\r\ncontent-length: 2\r\n\r\n')
  return c.body(null, 502)
}
