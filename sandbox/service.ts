import { readdirSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Member } from './world'

/** A request as the services receive it. */
export interface Call {
  /** Parameters in the URL. Single values are strings, repeated keys become lists, and "a[b]=1" becomes a record. */
  query: Record<string, any>
  /** Fields of the body, which may be JSON, a form or multipart. Uploaded files are `File`s. */
  body: Record<string, any>
  /** Member who is logged in by the session cookie, never by a field of the request. If missing: a guest. */
  member?: Member
  token?: string
  /** IP address of the phone. Empty in unit tests. */
  ip: string
  /** Origin at which the phone reaches the sandbox, such as "http://192.168.0.2:8080". */
  origin: string
}

type ServiceHandler<Given extends Call = Call> = (call: Given) => unknown

/**
 * Defines the calls of a group of services, by method and path. A returned value is sent as `{ code: '0', data }`,
 * unless it is a `ResponseFields` or a `Response`. To refuse a request, throw `refuse(…)`.
 *
 * Every file in `services/` and its subfolders is loaded automatically. Most files or folders are named like the module
 * of `src/api/` whose calls they serve. Files without a default export hold helpers.
 */
export const defineServices = (calls: Record<`${'GET' | 'POST'} /${string}`, ServiceHandler>) => calls

/**
 * Defines responses that a real service may send as well: without an optional field, in another order, or with a string
 * in place of a number. Export them as `alternatives`. Half of the shopper stories get these responses, the shop itself
 * never does.
 *
 * Each function receives a copy of the successful response. It changes this copy or returns another response.
 */
export const defineAlternatives = (changes: Record<`${'GET' | 'POST'} /${string}`, AlternativeMaker>) => changes
export type AlternativeMaker = (response: any, call: Call) => unknown

/** Alternative response that refuses guests. Without it, the sandbox sends them 0 or no data. */
export const refuseGuests: AlternativeMaker = (_, { member }) =>
  member ? undefined : { code: '770012', message: '请先登录' }

export type MemberCall = Call & { member: Member }

/** Refuses guests with status 401. The app then mostly opens the login page: see `handleExpiredLogin`. */
export const needsLogin =
  (handler: ServiceHandler<MemberCall>): ServiceHandler =>
  (call) => {
    if (!call.member) throw new Refusal({ code: '99', statusCode: 401, message: '请先登录' })
    return handler(call as MemberCall)
  }

/** Accepts guests, but refuses an expired login. The member then logs in again, instead of seeing what guests see. */
export const refuseExpiredLogin =
  (handler: ServiceHandler): ServiceHandler =>
  (call) =>
    (call.token ? needsLogin(handler) : handler)(call)

/**
 * Refuses requests without a `userId`, which some services require. The data are still those of the logged-in member,
 * whatever the `userId`.
 */
export const needsUserId = (handler: ServiceHandler<MemberCall>): ServiceHandler =>
  needsLogin((call) => {
    if (!call.query.userId && !call.body.userId) throw refuse('缺少参数 userId')
    return handler(call)
  })

export class Refusal extends Error {
  constructor(public response: Record<string, unknown>) {
    super(String(response.message))
  }
}

export const refuse = (message: string, code = '1', data?: unknown) => new Refusal({ code, message, data })

/** A response with fields besides or instead of `data`, such as `total`. */
export class ResponseFields {
  constructor(public fields: Record<string, unknown>) {}
}

/**
 * Returns the requested page of rows, with the totals. Services use different names for the page number and the page
 * size. The first page is 1.
 */
export function paginate<Row>(rows: Row[], query: Record<string, any>) {
  const page = Math.max(1, Number(query.page ?? query.currentPage ?? query.pageNum ?? query.pageNo ?? 1) || 1)
  const size = Math.min(100, Number(query.limit ?? query.itemsPerPage ?? query.pageSize ?? 10) || 10)
  return {
    rows: rows.slice((page - 1) * size, page * size),
    total: rows.length,
    totalPage: Math.ceil(rows.length / size),
  }
}

/**
 * Returns a page of rows as `data`, with the number of all rows as `total`. `toRow` converts only the rows of this
 * page. If it fails for a row, this row is left out.
 */
export function pageResponse<Row>(
  rows: Row[],
  query: Record<string, any>,
  toRow: (row: Row) => unknown = (row) => row,
) {
  const page = paginate(rows, query)
  const data = page.rows.flatMap((row) => {
    try {
      return [toRow(row)]
    } catch (error) {
      console.error(error)
      return []
    }
  })
  return new ResponseFields({ data, total: page.total })
}

/** Returns the values of a parameter that may be a list, a single value, or several values separated by commas. */
export const toList = (value: unknown): string[] =>
  (Array.isArray(value) ? value : value ? String(value).split(',') : []).map(String)

async function loadServices() {
  const folder = join(dirname(fileURLToPath(import.meta.url)), 'services')
  const handlers = new Map<string, ServiceHandler>()
  const alternativeMakers = new Map<string, AlternativeMaker>()
  for (const entry of readdirSync(folder, { recursive: true, withFileTypes: true })) {
    if (!/(?<!\.test)\.ts$/.test(entry.name)) continue
    const file = relative(folder, join(entry.parentPath, entry.name)).replaceAll('\\', '/')
    const { default: calls, alternatives } = await import(/* @vite-ignore */ `./services/${file}`)
    const addAll = <Known>(target: Map<string, Known>, more: Record<string, Known> = {}) => {
      for (const [name, handler] of Object.entries(more)) {
        if (target.has(name)) throw new Error(`services/${file}: another service answers "${name}" already`)
        target.set(name, handler)
      }
    }
    addAll(handlers, calls)
    addAll(alternativeMakers, alternatives)
  }
  for (const name of alternativeMakers.keys()) if (!handlers.has(name)) throw new Error(`No service answers "${name}"`)
  return { handlers, alternativeMakers }
}

let loadedServices: ReturnType<typeof loadServices> | undefined

export async function findHandler(method: string, path: string) {
  loadedServices ??= loadServices()
  return (await loadedServices).handlers.get(`${method} ${path}`)
}

/** Returns the alternative response, if the service defines one. Otherwise returns `response`. */
export async function toAlternativeResponse(
  method: string,
  path: string,
  response: Record<string, unknown>,
  call: Call,
) {
  loadedServices ??= loadServices()
  const makeAlternative = (await loadedServices).alternativeMakers.get(`${method} ${path}`)
  if (!makeAlternative || (response.code !== '0' && response.code !== 200)) return response // the games' server mostly sends 200 for success
  const copy = JSON.parse(JSON.stringify(response))
  return makeAlternative(copy, call) ?? copy
}
