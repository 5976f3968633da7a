import { router } from '@/kit/pages'
import { forSameUser } from './current-user'
import { minCache } from './min-cache'
import { pause } from './pause'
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

/** Keys of records that were loaded while a slow change was being saved. */
const loadedTooEarly = new Set<string>()

/**
 * Does the same as `loadAfterChanges` for a record that the page only shows and doesn't let the member edit. Waits at
 * most one second for a change that is being saved. If the change takes longer, the page on top loads its data again
 * when the change has ended.
 */
export async function loadToShow<Result>(record: string, load: () => Promise<Result>): Promise<Result> {
  const key = keyOf(record)
  const change = latest.get(key)
  const hasEnded = await Promise.race([Promise.resolve(change).then(() => true), pause(1000)])
  if (!hasEnded && !loadedTooEarly.has(key)) {
    loadedTooEarly.add(key)
    void change!.then(() => {
      loadedTooEarly.delete(key)
      router.pages.at(-1)?.emit('outdated')
    })
  }
  const result = await load()
  return latest.get(key) === change ? result : loadToShow(record, load)
}

/**
 * Saves a change of a record by `send`, after the earlier changes of that record have been saved or have failed.
 * Otherwise an earlier request that is slow or repeated could reach the server last, and undo the later change.
 * A record may have parts, such as "return 812" for one of the member's returns. Changes of different parts don't wait
 * for each other, but "return" waits for all of them.
 * `send` mustn't call `loadAfterChanges` for its own record, or for the whole to which the record belongs, since it
 * would wait for itself.
 * `send` passes the options on to its requests. A request that hangs then fails after half the usual time, and the next
 * change follows. With a shorter limit, the changes would seem to fail while a service is slow.
 */
export function sendInTurn<Result>(
  record: string,
  send: (options: RequestOptions) => Promise<Result>,
): Promise<Result> {
  const key = keyOf(record)
  const outcome = Promise.resolve(latest.get(key)).then(forSameUser(() => send({ timeout: 30_000 })))
  const end = outcome.catch(() => {})
  latest.set(key, end)
  const [whole] = record.split(' ')
  if (whole !== record) {
    const others = latest.get(keyOf(whole))
    latest.set(
      keyOf(whole),
      end.then(() => others),
    )
  }
  return outcome
}
