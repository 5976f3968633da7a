import { currentUser, isSameUser, type User } from './current-user'

/** Latest change of each record that is being saved. `end` never rejects. */
const latest = new Map<string, { by: User; end: Promise<unknown> }>()

export const isBeingSaved = (record: string) => latest.has(record)

/**
 * Saves a change of a record by `send`, after the same member's earlier changes of that record have been saved or have
 * failed. Otherwise an earlier request that is slow or repeated could reach the server last, and undo the later change.
 */
export function sendInTurn<Result>(record: string, send: () => Promise<Result>): Promise<Result> {
  const by = currentUser()
  const earlier = latest.get(record)
  const outcome = earlier && isSameUser(earlier.by, by) ? earlier.end.then(send) : send()
  const removeTurn = () => void (latest.get(record) === turn && latest.delete(record))
  const turn = { by, end: outcome.then(removeTurn, removeTurn) }
  latest.set(record, turn)
  return outcome
}
