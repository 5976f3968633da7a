import { reactive } from 'vue'
import { logUnlessRefused, showRefusal, messageOf } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { loadWhen, type LoadWhen } from './load-when'
import { retryFailedTogether } from './retry-failed-together'
import { useHasLeft } from './use-has-left'

/** A record as its page shows it, or the reason why it is missing. */
export interface ShownRecord<Row extends object> {
  /**
   * The record. Until the first response arrives, this is `known`, such as the data that the tapped tile already had.
   */
  data?: Row
  readonly state: 'loading' | 'ready' | 'failed'
  /** Message with which the server has refused the latest request. */
  readonly refusal?: string
  /** Time at which `data` was requested, in ms since 1970. `undefined` until a request has succeeded. */
  readonly requestedAt?: number
  /**
   * Loads the record again. The old data stay until the new ones arrive, and also after a failure. If another reload
   * follows meanwhile, waits for that, too.
   */
  reload(): Promise<void>
}

interface Options<Row> {
  known?: Row
  loads?: LoadWhen
  /** Whether the page works with `known` alone. If the server then refuses the full record, no message is shown. */
  isOptional?: boolean
}

/**
 * Loads a record that a page or component shows, and loads it again each time the page shows, unless `loads` says
 * otherwise.
 *
 *   const card = useRecord(() => getCard({ id }), { known: given.card })
 *
 * `reload` never rejects: if the request fails, `state` is "failed". If the record doesn't exist, `state` is "ready"
 * and `data` is `undefined`. Responses to older requests are ignored.
 */
export function useRecord<Row extends object>(
  load: () => Promise<{ data?: Row | null } | void>,
  { known, loads = 'atShow', isOptional }: Options<Row> = {},
): ShownRecord<Row> {
  const beginRequest = newestOnly()
  const hasLeft = useHasLeft()
  const record = reactive({ data: known, state: 'loading', reload }) as {
    -readonly [Name in keyof ShownRecord<Row>]: ShownRecord<Row>[Name]
  }

  let newestLoad: Promise<void> | undefined
  async function reload() {
    newestLoad = loadAndShow()
    let awaited
    while (awaited !== newestLoad) await (awaited = newestLoad)
  }

  async function loadAndShow() {
    const isNewest = beginRequest()
    const requestedAt = Date.now()
    record.state = 'loading'
    record.refusal = undefined
    try {
      const response = await load()
      if (!isNewest()) return
      record.data = (response && response.data) || undefined
      record.requestedAt = requestedAt
      record.state = 'ready'
    } catch (error) {
      if (isNewest()) {
        record.state = 'failed'
        record.refusal = messageOf(error)
      }
      // Shows the server's message in a toast while the page shows `known`, since the page itself then has no room for
      // the message. Data that the server has sent before can stay without a message.
      const report = record.data && !record.requestedAt && !isOptional && !hasLeft() ? showRefusal : logUnlessRefused
      report('record', error)
    }
  }

  retryFailedTogether(record, reload)
  loadWhen(loads, reload)
  return record
}
