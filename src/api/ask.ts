import { hasLoginEnded, isRefusal, tellRefusal } from '@/utils/failures'
import { isRecord } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'
import { minRequest, type RequestOptions, type ServerReply } from '@/utils/request/min-request'
import type { PagedReply } from './types'

type Method = 'get' | 'post'
type Asked = [url: string, data?: object, options?: RequestOptions]

/** A page would find none of its fields in the other kind, and take an amount that it doesn't know for 0. */
const refuseOther = (url: string) => {
  throw new TypeError(`${url} answers another kind of data than its type says`)
}

/** Where there is nothing, some services answer null or an empty text, others an empty record or an empty list. */
const isNothing = (data: unknown) => !data || (typeof data === 'object' && !Object.keys(data).length)

const listBy =
  (method: Method) =>
  async <Row = any>(...call: Asked): Promise<PagedReply<Row>> => {
    const reply = await minRequest[method]<Row[]>(...call)
    if (isNothing(reply?.data)) return { ...reply, data: [] }
    if (!Array.isArray(reply?.data)) refuseOther(call[0])
    return reply
  }

const recordBy =
  (method: Method) =>
  async <Row = any>(...call: Asked): Promise<ServerReply<Row | null>> => {
    const reply = await minRequest[method]<Row>(...call)
    if (isNothing(reply?.data)) return { ...reply, data: null }
    if (Array.isArray(reply.data)) refuseOther(call[0])
    return reply
  }

const valueBy =
  (method: Method) =>
  async <Value = any>(...call: Asked): Promise<ServerReply<Value>> => {
    const reply = await minRequest[method]<Value>(...call)
    return isRecord(reply?.data) && isNothing(reply.data) ? { ...reply, data: null as Value } : reply
  }

/** How the calls of `src/api/` ask: for rows, for one record, for a number, or for another single value. */
export const getList = listBy('get')
export const postList = listBy('post')
export const getRecord = recordBy('get')
export const postRecord = recordBy('post')
/** For `then`, where nothing can go on without the record: without a token, say, nobody is logged in. */
export function orFail<Row>(reply: ServerReply<Row | null>): ServerReply<Row> {
  if (!reply.data) throw new TypeError('The answer lacks what was asked for')
  return reply as ServerReply<Row>
}
/** For `catch`, where a refusal may mean that there is none. A lost answer doesn't, and neither does a login that has ended. */
export function refusedIsNone(error: unknown): ServerReply<null> {
  if (!isRefusal(error) || hasLoginEnded(error)) throw error
  return { code: '0', data: null }
}

/** Whose login has what, as far as that is known since the app started. */
const owned = new Set<string>()
const ownKey = (url: string) => `${minCache.get('ut')} ${url}`
/** For `then`, where something else tells whether the member has what `url` answers, such as an application that is sent. */
export function noteOwn(url: string) {
  const key = ownKey(url) // a late answer tells nothing about who has logged in meanwhile
  return <Told>(told: Told): Told => {
    owned[told ? 'add' : 'delete'](key)
    return told
  }
}
/**
 * For what members don't have until they apply for it: some services answer that there is none, others refuse. Whoever is
 * known to have it is refused because the service is busy; of the others nobody knows, and `end` has the server's words.
 */
export async function getOwn<Row = any>(
  url: string,
  end = tellRefusal,
  isOne: (row: Row) => unknown = Boolean,
): Promise<ServerReply<Row | null>> {
  const key = ownKey(url)
  const note = noteOwn(url)
  try {
    const reply = await getRecord<Row>(url)
    note(reply.data && isOne(reply.data))
    return reply
  } catch (error) {
    if (owned.has(key)) throw error
    const none = refusedIsNone(error)
    end(url, error)
    return none
  }
}
export async function getNumber(...call: Asked): Promise<ServerReply<number>> {
  const reply = await minRequest.get(...call)
  return { ...reply, data: isNothing(reply?.data) ? 0 : Number(reply.data) }
}
export const getValue = valueBy('get')
export const postValue = valueBy('post')
