import { forSameUser } from './current-user'
import { minCache } from './min-cache'
import type { RequestOptions } from './request/min-request'

/** End of the latest change of each record, which never rejects. The keys consist of the login and the record. */
const latest = new Map<string, Promise<unknown>>()
const keyOf = (record: string) => `${minCache.get('ut')} ${record}`

/**
 * Loads a record by `load` as it is after its changes. Waits for those that are being saved, and loads again if another
 * change has followed meanwhile.
 */
export async function loadAfterChanges<Result>(record: string, load: () => Promise<Result>): Promise<Result> {
  const key = keyOf(record)
  const change = latest.get(key)
  await change
  const result = await load()
  return latest.get(key) === change ? result : loadAfterChanges(record, load)
}

/**
 * Saves a change of a record by `send`, after the earlier changes of that record have been saved or have failed.
 * Otherwise an earlier request that is slow or repeated could reach the server last, and undo the later change. `send`
 * mustn't call `loadAfterChanges` for the same record, since it would wait for itself.
 * `send` passes the options on to its requests. A request that hangs then fails after half the usual time, and the next
 * change follows. With a shorter limit, the changes would seem to fail while a service is slow.
 */
export function sendInTurn<Result>(
  record: string,
  send: (options: RequestOptions) => Promise<Result>,
): Promise<Result> {
  const key = keyOf(record)
  const outcome = Promise.resolve(latest.get(key)).then(forSameUser(() => send({ timeout: 30_000 })))
  latest.set(
    key,
    outcome.catch(() => {}),
  )
  return outcome
}
