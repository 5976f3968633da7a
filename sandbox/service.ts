import { readdirSync } from 'node:fs'
import { dirname, join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'
import * as world from './world'
import type { Member } from './world'

/** One request, as a service sees it. */
export interface Call {
  /** Repeated keys are lists, "a[b]=1" is a record; single values are texts. */
  query: Record<string, any>
  /** JSON, form or multipart. Files are `File`s. */
  body: Record<string, any>
  /** Whose session the login cookie names; never a field that the client sends. */
  member?: Member
  token?: string
  /** The phone's address; empty in unit tests. */
  ip: string
  /** The sandbox's own address, for links that leave the app. */
  origin: string
  world: typeof world
}

type Answer<Given extends Call = Call> = (call: Given) => unknown

/**
 * The calls of one service area, by method and path. What a call returns becomes `{ code: '0', data }`; it throws
 * `refuse(…)` for everything else. Files in `services/` are found by themselves, also in folders; each is named like the
 * module of `src/api/` whose calls it answers. What has no default export helps those beside it.
 */
export const services = (calls: Record<`${'GET' | 'POST'} /${string}`, Answer>) => calls

/**
 * What the same services may answer as well, within what is agreed: without a field that isn't promised, in another order,
 * with a text for a number. A service file exports these as `otherwise`. Half of the stories hear them, the shop never
 * does. Each change gets a copy of the successful reply, and alters it or returns another.
 */
export const otherAnswers = (changes: Record<`${'GET' | 'POST'} /${string}`, OtherAnswer>) => changes
export type OtherAnswer = (reply: any, call: Call) => unknown

/** What some services answer to guests by 0 or nothing, others refuse them. */
export const refusesGuests: OtherAnswer = (_, { member }) =>
  member ? undefined : { code: '770012', message: '请先登录' }

export type MemberCall = Call & { member: Member }

/** Guests are sent to the login page. */
export const needsLogin =
  (answer: Answer<MemberCall>): Answer =>
  (call) => {
    if (!call.member) throw new Refusal({ code: '99', statusCode: 401, message: '请先登录' })
    return answer(call as MemberCall)
  }

/** Guests may ask, too; whose login has ended logs in again rather than read that nothing is theirs. */
export const needsLiveLogin =
  (answer: Answer): Answer =>
  (call) =>
    (call.token ? needsLogin(answer) : answer)(call)

/** Some calls name their member, too, though the session alone decides whose data they get. */
export const needsUserId = (answer: Answer<MemberCall>): Answer =>
  needsLogin((call) => {
    if (!call.query.userId && !call.body.userId) throw refuse('缺少参数 userId')
    return answer(call)
  })

export class Refusal extends Error {
  constructor(public reply: Record<string, unknown>) {
    super(String(reply.message))
  }
}

export const refuse = (message: string, code = '1', data?: unknown) => new Refusal({ code, message, data })

/** For replies with more than `data`. */
export class Reply {
  constructor(public fields: Record<string, unknown>) {}
}

/** The services name their paging fields in four ways; all count pages from 1. */
export function pageOf<Row>(rows: Row[], asked: Record<string, any>) {
  const page = Math.max(1, Number(asked.page ?? asked.currentPage ?? asked.pageNum ?? asked.pageNo ?? 1) || 1)
  const size = Math.min(100, Number(asked.limit ?? asked.itemsPerPage ?? asked.pageSize ?? 10) || 10)
  return {
    rows: rows.slice((page - 1) * size, page * size),
    total: rows.length,
    totalPage: Math.ceil(rows.length / size),
  }
}

/**
 * A page of rows as `data`, with `total` beside it; `write` is called for these rows alone. A record that it can't write
 * hides no other.
 */
export function paged<Row>(rows: Row[], asked: Record<string, any>, write: (row: Row) => unknown = (row) => row) {
  const page = pageOf(rows, asked)
  const data = page.rows.flatMap((row) => {
    try {
      return [write(row)]
    } catch (error) {
      console.error(error)
      return []
    }
  })
  return new Reply({ data, total: page.total })
}

/** A key that was sent once is a text, though it means a list. */
export const listOf = (value: unknown): string[] =>
  (Array.isArray(value) ? value : value ? String(value).split(',') : []).map(String)

async function findServices() {
  const folder = join(dirname(fileURLToPath(import.meta.url)), 'services')
  const answers = new Map<string, Answer>()
  const others = new Map<string, OtherAnswer>()
  for (const entry of readdirSync(folder, { recursive: true, withFileTypes: true })) {
    if (!/(?<!\.test)\.ts$/.test(entry.name)) continue
    const file = relative(folder, join(entry.parentPath, entry.name)).replaceAll('\\', '/')
    const { default: calls, otherwise } = await import(/* @vite-ignore */ `./services/${file}`)
    const add = <Known>(known: Map<string, Known>, more: Record<string, Known> = {}) => {
      for (const [name, answer] of Object.entries(more)) {
        if (known.has(name)) throw new Error(`services/${file}: another service answers "${name}" already`)
        known.set(name, answer)
      }
    }
    add(answers, calls)
    add(others, otherwise)
  }
  for (const name of others.keys()) if (!answers.has(name)) throw new Error(`No service answers "${name}"`)
  return { answers, others }
}

let known: ReturnType<typeof findServices> | undefined

export async function findAnswer(method: string, path: string) {
  known ??= findServices()
  return (await known).answers.get(`${method} ${path}`)
}

/** The reply as the service may give it as well. */
export async function otherwise(method: string, path: string, reply: Record<string, unknown>, call: Call) {
  known ??= findServices()
  const change = (await known).others.get(`${method} ${path}`)
  if (!change || (reply.code !== '0' && reply.code !== 200)) return reply // the games' server says 200
  const copy = JSON.parse(JSON.stringify(reply))
  return change(copy, call) ?? copy
}
