import { randomInt } from 'node:crypto'
import { Hono, type Context } from 'hono'
import {
  addMember,
  addresses,
  addressesOf,
  becomeMaker,
  bookGame,
  demo,
  memberOf,
  moveClock,
  nextId,
  now,
  resetClock,
  resetTables,
  sentCodes,
  startSession,
  timeText,
} from './world'

/**
 * Stories run side by side against one server. One that names itself in the header `x-story`, with the app's requests and
 * with these calls, sees and plans its own requests only.
 */
export const storyOf = (headers: Headers) => headers.get('x-story') ?? undefined
/** Some stories hear the `otherAnswers` of the services. */
export const hearsOther = (headers: Headers) => headers.get('x-other-answers') === '1'

export interface LoggedRequest {
  method: string
  path: string
  /** Names only: values would be logins. */
  cookies: string[]
  hasUt: boolean
  query: Record<string, unknown>
  body: Record<string, unknown>
  time: string
  story?: string
}

/** What the next answers to a path shall be instead. */
export interface PlannedAnswer {
  path: string
  method?: string
  /** Only where these are asked for. */
  query?: Record<string, string>
  /** How many answers; 1 when left out. */
  times?: number
  /** In ms. */
  delay?: number
  /** The whole reply, such as { "code": "1", "message": "…" }. */
  reply?: unknown
  /** The HTTP status of `reply`. */
  status?: number
  /** The connection breaks without an answer. */
  fails?: boolean
  story?: string
}

const secretName = /^(ut|uid)$|token|ticket|password|pwd|identification/i
/** Within a text, such as a page's address with "?token=…", or a record as JSON. */
const secretInText = /((?:ut|token|ticket|password|identification)\w*(?:=|%3D|\\*"\s*:\s*\\*"))(?:(?!%26)[^&#"\\\s])+/gi

/** The log shows that a login or a password came, and never which. */
function hideSecrets(value: unknown, name = ''): unknown {
  if (secretName.test(name) && value) return '(hidden)'
  if (typeof value === 'string') return value.replace(secretInText, '$1(hidden)')
  if (Array.isArray(value)) return value.map((item) => hideSecrets(item))
  if (!value || typeof value !== 'object' || value instanceof Blob) return value
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, hideSecrets(item, name)]))
}

const logged: LoggedRequest[] = []
/** How many requests the operator's page tells, and so how many answers are kept. */
const shown = 50
const answers = new Map<LoggedRequest, string>()
const planned: PlannedAnswer[] = []

export function logRequest(request: Omit<LoggedRequest, 'time'>) {
  const { query, body } = request
  const safe = hideSecrets({ query, body }) as Pick<LoggedRequest, 'query' | 'body'>
  const entry = { ...request, ...safe, time: timeText() }
  logged.push(entry)
  if (logged.length > 10_000) logged.shift()
  return entry
}

const isOf = (story?: string) => (request: LoggedRequest) => !story || request.story === story

/** As JSON, which is read when somebody looks. */
export function logAnswer(request: LoggedRequest, answer: string) {
  answers.set(request, answer)
  if (answers.size > shown) answers.delete(answers.keys().next().value!)
}

/** What these answer is a login or a proof without a name. */
const givesSecret = /getToken|\/verifi\/(?!way)/

function answerTo(request: LoggedRequest) {
  const reply = JSON.parse(answers.get(request) ?? 'null')
  if (reply?.data && givesSecret.test(request.path)) reply.data = '(hidden)'
  return hideSecrets(reply)
}

export const latestRequests = (story?: string) =>
  logged
    .filter(isOf(story))
    .slice(-shown)
    .reverse()
    .map((request) => ({ ...request, answer: answerTo(request) }))

export function takePlanned({ method, path, query, story }: Omit<LoggedRequest, 'time'>) {
  const place = planned.findIndex(
    (plan) =>
      plan.path === path &&
      (plan.method ?? method) === method &&
      (plan.story ?? story) === story &&
      Object.entries(plan.query ?? {}).every(([name, value]) => String(query[name]) === value),
  )
  const plan = planned[place]
  if (plan && (plan.times = (plan.times ?? 1) - 1) <= 0) planned.splice(place, 1)
  return plan
}

const isSeenBy = (c: Context) => isOf(storyOf(c.req.raw.headers))

/** For tests. Each call answers { code: '0', data }. */
export const control = new Hono()
  .get('/requests', (c) => {
    const path = c.req.query('path')
    return c.json({ code: '0', data: logged.filter(isSeenBy(c)).filter((request) => !path || request.path === path) })
  })
  .delete('/requests', (c) => {
    const isSeen = isSeenBy(c)
    logged.splice(0, logged.length, ...logged.filter((request) => !isSeen(request)))
    return c.json({ code: '0' })
  })
  .post('/answers', async (c) => {
    planned.push({ ...(await c.req.json<PlannedAnswer>()), story: storyOf(c.req.raw.headers) })
    return c.json({ code: '0' })
  })
  // Logs in the member of a number, or a new one: what a story changes of its own member disturbs no other.
  .post('/session', async (c) => {
    const {
      mobile = `199${randomInt(10_000_000, 100_000_000)}`,
      hasAddresses,
      makerStatus,
      eggs,
    } = await c.req.json<{
      mobile?: string
      /** Lives where the demo member does. */
      hasAddresses?: boolean
      /** A maker, who has come as far as this one of `makerStatuses`. */
      makerStatus?: number
      /** For the games. */
      eggs?: number
    }>()
    const member = memberOf(mobile) ?? addMember(mobile)
    if (hasAddresses && !addressesOf(member.id).length)
      for (const address of addressesOf(memberOf(demo.mobile)!.id))
        addresses.push({ ...address, id: nextId(addresses), memberId: member.id })
    if (makerStatus && !member.makerNum) {
      becomeMaker(member, '')
      member.makerStatus = makerStatus
    }
    if (eggs) bookGame(member.id, 'jidan', eggs, ['xinshou', '新手礼包'])
    return c.json({ code: '0', data: { ut: startSession(member), memberId: member.id, mobile } })
  })
  .get('/clock', (c) => c.json({ code: '0', data: now() }))
  .post('/clock', async (c) => {
    moveClock((await c.req.json<{ ms: number }>()).ms)
    return c.json({ code: '0', data: now() })
  })
  // The latest first; ?to= asks for those of one number or address.
  .get('/codes', (c) => {
    const to = c.req.query('to')
    return c.json({ code: '0', data: sentCodes.filter((sent) => !to || sent.to === to) })
  })
  .post('/reset', (c) => {
    logged.length = 0
    planned.length = 0
    resetClock()
    resetTables()
    return c.json({ code: '0' })
  })
