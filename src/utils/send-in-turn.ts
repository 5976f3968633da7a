import { currentUser, forSameUser, isSameUser, type User } from './current-user'
import type { RequestOptions } from './request/min-request'

/** Latest change of each record. `end` never rejects. */
const latest = new Map<string, { by: User; end: Promise<unknown>; isOver?: boolean }>()

/**
 * Returns a promise that resolves once the changes of the record that are under way have been saved or have failed.
 * Calls that load a record for its form wait for it. The form sends back all fields, and could otherwise undo these
 * changes.
 */
export function endOfSaving(record: string) {
  const change = latest.get(record)
  return change?.isOver ? undefined : change?.end
}

/**
 * Loads a record by `load` as it is after its changes. Waits for those that are being saved, and loads again if another
 * change has followed meanwhile.
 */
export async function loadAfterChanges<Result>(record: string, load: () => Promise<Result>): Promise<Result> {
  const change = latest.get(record)
  await change?.end
  const result = await load()
  return latest.get(record) === change ? result : loadAfterChanges(record, load)
}

/**
 * Saves a change of a record by `send`, after the same member's earlier changes of that record have been saved or have
 * failed. Otherwise an earlier request that is slow or repeated could reach the server last, and undo the later change.
 * `send` passes the options on to its requests. A request that hangs then fails after half the usual time, and the next
 * change follows. With a shorter limit, the changes would seem to fail while a service is slow.
 */
export function sendInTurn<Result>(
  record: string,
  send: (options: RequestOptions) => Promise<Result>,
): Promise<Result> {
  const by = currentUser()
  const earlier = latest.get(record)
  const sendWithLimit = () => send({ timeout: 30_000 })
  const outcome =
    earlier && !earlier.isOver && isSameUser(earlier.by, by)
      ? earlier.end.then(forSameUser(sendWithLimit, by))
      : sendWithLimit()
  const endTurn = () => void (turn.isOver = true)
  const turn = { by, isOver: false, end: outcome.then(endTurn, endTurn) }
  latest.set(record, turn)
  return outcome
}
