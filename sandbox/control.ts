import { randomInt } from 'node:crypto'
import { Hono, type Context } from 'hono'
import {
  addMember,
  addresses,
  addressesOf,
  becomeMaker,
  addGameTransaction,
  demoLogin,
  memberByMobile,
  moveClock,
  nextId,
  now,
  resetClock,
  resetTables,
  sentVerificationCodes,
  startSession,
  timeText,
} from './world'

/**
 * Returns the name of the shopper story that sent a request. Stories run in parallel against one server, and the name
 * keeps their logged requests and planned responses apart.
 */
export const storyNameOf = (headers: Headers) => headers.get('x-story') ?? undefined
/** Whether the story wants the alternative responses that services define by `defineAlternatives`. */
export const wantsAlternatives = (headers: Headers) => headers.get('x-other-answers') === '1'

export interface LoggedRequest {
  method: string
  path: string
  /** Names of the request's cookies. The values are left out, since they contain logins. */
  cookies: string[]
  hasUt: boolean
  query: Record<string, unknown>
  body: Record<string, unknown>
  time: string
  story?: string
}

/** Response that a test has planned for the next requests to a path, such as a late or a failed one. */
export interface PlannedResponse {
  path: string
  method?: string
  /** Parameters that a request must have for the plan to apply. If missing: any request to the path. */
  query?: Record<string, string>
  /** Number of requests to which the plan applies. If missing: 1. */
  times?: number
  /** Delay of the response in ms. */
  delay?: number
  /** Whole body of the response, such as { "code": "1", "message": "…" }. */
  reply?: unknown
  /** HTTP status that is sent with `reply`. */
  status?: number
  /** Whether the connection breaks before the service handles the request. */
  fails?: boolean
  story?: string
}

const secretName = /^(ut|uid)$|token|ticket|password|pwd|identification/i
/** Finds secrets within a text, such as a page's URL with "?token=…" or a record as JSON. */
const secretInText = /((?:ut|token|ticket|password|identification)\w*(?:=|%3D|\\*"\s*:\s*\\*"))(?:(?!%26)[^&#"\\\s])+/gi

/** Replaces logins and passwords by "(hidden)" before a request is logged or a response is shown. */
function hideSecrets(value: unknown, name = ''): unknown {
  if (secretName.test(name) && value) return '(hidden)'
  if (typeof value === 'string') return value.replace(secretInText, '$1(hidden)')
  if (Array.isArray(value)) return value.map((item) => hideSecrets(item))
  if (!value || typeof value !== 'object' || value instanceof Blob) return value
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, hideSecrets(item, name)]))
}

const logged: LoggedRequest[] = []
/** Number of requests that the operator's page (`/sandbox/`) shows, the latest ones. Older responses aren't kept. */
const maxShownRequests = 50
const responses = new Map<LoggedRequest, string>()
const plannedResponses: PlannedResponse[] = []

export function logRequest(request: Omit<LoggedRequest, 'time'>) {
  const { query, body } = request
  const safe = hideSecrets({ query, body }) as Pick<LoggedRequest, 'query' | 'body'>
  const entry = { ...request, ...safe, time: timeText() }
  logged.push(entry)
  if (logged.length > 10_000) logged.shift()
  return entry
}

const isFromStory = (story?: string) => (request: LoggedRequest) => !story || request.story === story

/** Keeps the response as JSON text, which is parsed only when somebody opens the log. */
export function logResponse(request: LoggedRequest, response: string) {
  responses.set(request, response)
  if (responses.size > maxShownRequests) responses.delete(responses.keys().next().value!)
}

/** Paths of the services that return a secret as their `data`: a login token or a one-time proof of identity. */
const secretPaths = /getToken|\/verifi\/(?!way)/

function loggedResponseTo(request: LoggedRequest) {
  const response = JSON.parse(responses.get(request) ?? 'null')
  if (response?.data && secretPaths.test(request.path)) response.data = '(hidden)'
  return hideSecrets(response)
}

export const latestRequests = (story?: string) =>
  logged
    .filter(isFromStory(story))
    .slice(-maxShownRequests)
    .reverse()
    .map((request) => ({ ...request, response: loggedResponseTo(request) }))

export function consumePlannedResponse({ method, path, query, story }: Omit<LoggedRequest, 'time'>) {
  const index = plannedResponses.findIndex(
    (plan) =>
      plan.path === path &&
      (plan.method ?? method) === method &&
      (plan.story ?? story) === story &&
      Object.entries(plan.query ?? {}).every(([name, value]) => String(query[name]) === value),
  )
  const plan = plannedResponses[index]
  if (plan && (plan.times = (plan.times ?? 1) - 1) <= 0) plannedResponses.splice(index, 1)
  return plan
}

const isVisibleTo = (c: Context) => isFromStory(storyNameOf(c.req.raw.headers))

/** Calls by which tests control the sandbox. Responses have the form `{ code: '0', data }`. */
export const controlRoutes = new Hono()
  .get('/requests', (c) => {
    const path = c.req.query('path')
    return c.json({
      code: '0',
      data: logged.filter(isVisibleTo(c)).filter((request) => !path || request.path === path),
    })
  })
  .delete('/requests', (c) => {
    const isVisible = isVisibleTo(c)
    logged.splice(0, logged.length, ...logged.filter((request) => !isVisible(request)))
    return c.json({ code: '0' })
  })
  .post('/answers', async (c) => {
    plannedResponses.push({ ...(await c.req.json<PlannedResponse>()), story: storyNameOf(c.req.raw.headers) })
    return c.json({ code: '0' })
  })
  // Logs in the member with this mobile number, or a new member if the number is unknown or missing. Stories that
  // change their member's records use a new member, so that they don't disturb others.
  .post('/session', async (c) => {
    const {
      mobile = `199${randomInt(10_000_000, 100_000_000)}`,
      hasAddresses,
      makerStatus,
      eggs,
    } = await c.req.json<{
      mobile?: string
      /** Whether the member gets copies of the demo member's addresses. */
      hasAddresses?: boolean
      /** If set, the member becomes a maker with this status, one of `makerStatuses`. */
      makerStatus?: number
      /** Number of eggs that the member gets for the mini-games. */
      eggs?: number
    }>()
    const member = memberByMobile(mobile) ?? addMember(mobile)
    if (hasAddresses && !addressesOf(member.id).length)
      for (const address of addressesOf(memberByMobile(demoLogin.mobile)!.id))
        addresses.push({ ...address, id: nextId(addresses), memberId: member.id })
    if (makerStatus && !member.makerNum) {
      becomeMaker(member, '')
      member.makerStatus = makerStatus
    }
    if (eggs) addGameTransaction(member.id, 'jidan', eggs, ['xinshou', '新手礼包'])
    return c.json({ code: '0', data: { ut: startSession(member), memberId: member.id, mobile } })
  })
  .get('/clock', (c) => c.json({ code: '0', data: now() }))
  .post('/clock', async (c) => {
    moveClock((await c.req.json<{ ms: number }>()).ms)
    return c.json({ code: '0', data: now() })
  })
  // Returns the verification codes that were sent, newest first. `?to=` limits them to one mobile number or e-mail
  // address.
  .get('/codes', (c) => {
    const to = c.req.query('to')
    return c.json({ code: '0', data: sentVerificationCodes.filter((sent) => !to || sent.to === to) })
  })
  .post('/reset', (c) => {
    logged.length = 0
    plannedResponses.length = 0
    resetClock()
    resetTables()
    return c.json({ code: '0' })
  })
