import { hasLoginExpired, isRefusal, showRefusal } from '@/utils/failures'
import { isPlainObject } from '@/utils/form-has-value'
import { minCache } from '@/utils/min-cache'
import { minRequest, type RequestOptions, type ServerReply } from '@/utils/request/min-request'
import type { PagedResponse } from './types'

type Method = 'get' | 'post'
type RequestArgs = [url: string, data?: object, options?: RequestOptions]

/**
 * Throws an error which says that the data are of another kind than promised, such as a list in place of a record.
 * Without this error, a page would find none of its fields, and show an unknown amount as 0.
 */
const throwWrongDataKind = (url: string) => {
  throw new TypeError(`${url} answers another kind of data than its type says`)
}

/**
 * Whether the response has no data. Depending on the service, such a response contains null, an empty text, an empty
 * record or an empty list.
 */
const isEmptyData = (data: unknown) => !data || (typeof data === 'object' && !Object.keys(data).length)

const createListRequest =
  (method: Method) =>
  async <Row = any>(...args: RequestArgs): Promise<PagedResponse<Row>> => {
    const response = await minRequest[method]<Row[]>(...args)
    if (isEmptyData(response?.data)) return { ...response, data: [] }
    if (!Array.isArray(response?.data)) throwWrongDataKind(args[0])
    return response
  }

const createRecordRequest =
  (method: Method) =>
  async <Row = any>(...args: RequestArgs): Promise<ServerReply<Row | null>> => {
    const response = await minRequest[method]<Row>(...args)
    if (isEmptyData(response?.data)) return { ...response, data: null }
    if (Array.isArray(response.data)) throwWrongDataKind(args[0])
    return response
  }

const createValueRequest =
  (method: Method) =>
  async <Value = any>(...args: RequestArgs): Promise<ServerReply<Value>> => {
    const response = await minRequest[method]<Value>(...args)
    return isPlainObject(response?.data) && isEmptyData(response.data) ? { ...response, data: null as Value } : response
  }

/** Requests a list by GET. If the response has no data, `data` is an empty list. */
export const getList = createListRequest('get')
/** Requests a list by POST. If the response has no data, `data` is an empty list. */
export const postList = createListRequest('post')
/** Requests one record by GET. If the response has no data, `data` is null. */
export const getRecord = createRecordRequest('get')
/** Requests one record by POST. If the response has no data, `data` is null. */
export const postRecord = createRecordRequest('post')
/**
 * Throws if the response has no record. Added with `.then(requireData)` to calls whose record the app can't do without,
 * such as a login's token.
 */
export function requireData<Row>(response: ServerReply<Row | null>): ServerReply<Row> {
  if (!response.data) throw new TypeError('The answer lacks what was asked for')
  return response as ServerReply<Row>
}
/**
 * Turns a refusal into "no record", for services that refuse instead of returning nothing. Added with
 * `.catch(noRecordIfRefused)`. Ended logins and all other errors are thrown again.
 */
export function noRecordIfRefused(error: unknown): ServerReply<null> {
  if (!isRefusal(error) || hasLoginExpired(error)) throw error
  return { code: '0', data: null }
}

/**
 * Records that members are known to have, such as their data as a captain. For these, `getOwnRecord` doesn't take a
 * refusal as "no record". Each entry is a login's token with the URL of the record.
 */
const existingRecords = new Set<string>()
const ownRecordKey = (url: string) => `${minCache.get('ut')} ${url}`
/**
 * Returns a function that remembers whether the member has the record at `url`. Added with
 * `.then(rememberOwnRecord(url))` to calls that create the record, such as an application. After a deletion, the
 * function is called with `false`.
 */
export function rememberOwnRecord(url: string) {
  const key = ownRecordKey(url) // built now, since another member may log in before the response arrives
  return <Result>(result: Result): Result => {
    existingRecords[result ? 'add' : 'delete'](key)
    return result
  }
}
/**
 * Requests a record that members don't have from the start, such as their data as a captain. If there is none, some
 * services refuse, so a refusal counts as "no record". The refusal is thrown only if the login has ended, or if the
 * member is known to have the record. `hasRecord` tells from a response whether the member has the record.
 */
export async function getOwnRecord<Row = any>(
  url: string,
  reportRefusal = showRefusal,
  hasRecord: (row: Row) => unknown = Boolean,
): Promise<ServerReply<Row | null>> {
  const key = ownRecordKey(url)
  const remember = rememberOwnRecord(url)
  try {
    const response = await getRecord<Row>(url)
    remember(response.data && hasRecord(response.data))
    return response
  } catch (error) {
    if (existingRecords.has(key)) throw error
    const noRecord = noRecordIfRefused(error)
    reportRefusal(url, error)
    return noRecord
  }
}
/** Requests a single number. If the response has no data, `data` is 0. */
export async function getNumber(...args: RequestArgs): Promise<ServerReply<number>> {
  const response = await minRequest.get(...args)
  return { ...response, data: isEmptyData(response?.data) ? 0 : Number(response.data) }
}
/**
 * Requests a single value, such as a text, by GET. If a service sends an empty record in place of a missing value,
 * `data` is null.
 */
export const getValue = createValueRequest('get')
/**
 * Requests a single value, such as a text, by POST. If a service sends an empty record in place of a missing value,
 * `data` is null.
 */
export const postValue = createValueRequest('post')
