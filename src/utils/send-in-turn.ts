import { openRequests } from '@/kit/http'
import { currentUser, isSameUser, type User } from './current-user'
import { longestSearch } from './sending'

/** Latest change of each record that is being saved. `end` never rejects. */
const latest = new Map<string, { by: User; end: Promise<unknown> }>()

/**
 * Returns a promise that resolves once the changes of the record that are under way have been saved or have failed. A
 * form that sends back all fields of a record waits for it before it loads them. Otherwise it could undo these changes.
 */
export const endOfSaving = (record: string) => latest.get(record)?.end

/**
 * Saves a change of a record by `send`, after the same member's earlier changes of that record have been saved or have
 * failed. Otherwise an earlier request that is slow or repeated could reach the server last, and undo the later change.
 *
 * While a change waits, requests that have had no response for `longestSearch` are aborted, such as those sent just
 * before the phone left a dead Wi-Fi. The earlier change is then repeated or has failed, and the next one follows.
 * Only an aborted request that still reaches the server late can undo the later change.
 */
export function sendInTurn<Result>(record: string, send: () => Promise<Result>): Promise<Result> {
  const by = currentUser()
  const earlier = latest.get(record)
  const outcome = earlier && isSameUser(earlier.by, by) ? waitFor(earlier.end).then(send) : send()
  const removeTurn = () => void (latest.get(record) === turn && latest.delete(record))
  const turn = { by, end: outcome.then(removeTurn, removeTurn) }
  latest.set(record, turn)
  return outcome
}

async function waitFor(end: Promise<unknown>) {
  const timer = setInterval(() => {
    for (const [request, sentAt] of openRequests) if (performance.now() - sentAt > longestSearch) request.abort()
  }, 1000)
  await end
  clearInterval(timer)
}
