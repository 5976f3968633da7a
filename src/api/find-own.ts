import { isRefusal } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { hasFault, hasLoginEnded, type RequestOptions, type ServerReply } from '@/utils/request/min-request'
import { findRecord } from './ask'

/** Whether the member had it when the server was asked last. */
export const hadOwn = (url: string): boolean => !!minCache.get('ownRecords')?.includes(url)
/** For what the member gives up. */
export const forgetOwn = (...urls: string[]) =>
  minCache.set('ownRecords', minCache.get('ownRecords')?.filter((one) => !urls.includes(one)) ?? [])

interface OwnOptions<Row> extends RequestOptions {
  /** Whether it is one, and won't go by itself. */
  lasts?: (row: Row) => unknown
  /** What a refusal stands for. */
  none?: Row
}

/**
 * For what members don't have until they apply for it or choose it: some services answer that there is none, others
 * refuse. Only a refusal says so: no lost answer, no service that has broken down, no login that has ended. And whoever
 * had it before has it still: their refusal is a failure like any other.
 */
export async function findOwn<Row = any>(
  url: string,
  data: object = {},
  { lasts = () => true, none, ...options }: OwnOptions<Row> = {},
): Promise<ServerReply<Row | null>> {
  let isDown = false
  const beforeResponse: RequestOptions['beforeResponse'] = ({ data, statusCode }) => {
    isDown = statusCode >= 500
    return data
  }
  try {
    const reply = await findRecord<Row>(url, data, { ...options, beforeResponse })
    forgetOwn(url)
    if (reply.data && lasts(reply.data)) minCache.set('ownRecords', [...minCache.get('ownRecords')!, url])
    return reply
  } catch (error) {
    if (!isRefusal(error) || isDown || hasFault(error) || hasLoginEnded(error) || hadOwn(url)) throw error
    return { code: '0', data: none ?? null }
  }
}
