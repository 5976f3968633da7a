import { isRecord } from '../form-has-value'
import type { ServerReply } from './min-request'

type Ask = (url: string, ...rest: any[]) => Promise<ServerReply>

const isNothing = (data: unknown) => !data || (isRecord(data) && !Object.keys(data).length)

/** A page would find none of its fields in the other kind, and take an amount that it doesn't know for 0. */
const unless =
  (isOther: (data: unknown) => boolean, none?: () => unknown) =>
  <Call extends Ask>(ask: Call) =>
    (async (url, ...rest) => {
      const reply = await ask(url, ...rest)
      if (none && reply && isNothing(reply.data)) reply.data = none()
      if (isOther(reply?.data)) throw new TypeError(`${url} answers another kind of data than its type says`)
      return reply
    }) as Call

/** Where there are no rows, some services answer null, an empty text or an empty record. */
export const listFrom = unless(isRecord, () => [])
export const recordFrom = unless(Array.isArray)
