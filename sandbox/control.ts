import { Hono } from 'hono'
import { moveClock, now, resetClock, resetTables, smsCodes, timeText } from './world'

export interface LoggedRequest {
  method: string
  path: string
  /** Names only: values would be logins. */
  cookies: string[]
  hasUt: boolean
  query: Record<string, unknown>
  body: Record<string, unknown>
  time: string
}

/** What the next answers to a path shall be instead. */
export interface PlannedAnswer {
  path: string
  method?: string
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
}

const logged: LoggedRequest[] = []
const planned: PlannedAnswer[] = []

export function logRequest(request: Omit<LoggedRequest, 'time'>) {
  logged.push({ ...request, time: timeText() })
  if (logged.length > 1000) logged.shift()
}

export const latestRequests = (count: number) => logged.slice(-count).reverse()

export function takePlanned(method: string, path: string) {
  const place = planned.findIndex((plan) => plan.path === path && (plan.method ?? method) === method)
  const plan = planned[place]
  if (plan && (plan.times = (plan.times ?? 1) - 1) <= 0) planned.splice(place, 1)
  return plan
}

/** For tests. Each call answers { code: '0', data }. */
export const control = new Hono()
  .get('/requests', (c) => {
    const path = c.req.query('path')
    return c.json({ code: '0', data: logged.filter((request) => !path || request.path === path) })
  })
  .delete('/requests', (c) => {
    logged.length = 0
    return c.json({ code: '0' })
  })
  .post('/answers', async (c) => {
    planned.push(await c.req.json<PlannedAnswer>())
    return c.json({ code: '0' })
  })
  .post('/clock', async (c) => {
    moveClock((await c.req.json<{ ms: number }>()).ms)
    return c.json({ code: '0', data: now() })
  })
  .get('/codes', (c) => c.json({ code: '0', data: smsCodes }))
  .post('/reset', (c) => {
    logged.length = 0
    planned.length = 0
    resetClock()
    resetTables()
    return c.json({ code: '0' })
  })
