import { reactive } from 'vue'
import { noteFailure, tellRefusal, wordsOf } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import { askWhen, type AskWhen } from './ask-when'
import { retryTogether } from './retry-together'

/** What a page about one record shows: the record, or why there is none. */
export interface ShownRecord<Row extends object> {
  /** At first what the tapped tile knew, if it knew enough. */
  data?: Row
  readonly state: 'loading' | 'ready' | 'failed'
  /** Why it has failed, where the server says so. */
  readonly refusal?: string
  /** When the question for `data` was asked. */
  readonly askedAt?: number
  /** Asks again. What is shown stays until the answer has come, and without a word if that is a refusal. */
  reload(): Promise<void>
}

interface Options<Row> {
  known?: Row
  ask?: AskWhen
  /** What is known does as well: the shopper needn't hear that there was no more to be had. */
  isAside?: boolean
}

/**
 * The one record that a page is about. No promise of it rejects: a failure is the record's state. Only the answer to
 * the newest question counts, and an answer without data is "gone": ready, with nothing to show.
 */
export function useRecord<Row extends object>(
  load: () => Promise<{ data?: Row | null } | void>,
  { known, ask = 'atShow', isAside }: Options<Row> = {},
): ShownRecord<Row> {
  const begin = newestOnly()
  const record = reactive({ data: known, state: 'loading', reload }) as {
    -readonly [Name in keyof ShownRecord<Row>]: ShownRecord<Row>[Name]
  }

  async function reload() {
    const isNewest = begin()
    const askedAt = Date.now()
    record.state = 'loading'
    record.refusal = undefined
    try {
      const reply = await load()
      if (!isNewest()) return
      record.data = (reply && reply.data) || undefined
      record.askedAt = askedAt
      record.state = 'ready'
    } catch (error) {
      if (isNewest()) {
        record.state = 'failed'
        record.refusal = wordsOf(error)
      }
      // What the tapped tile knew leaves no place for the server's words; an answer that stays needs none.
      const note = record.data && !record.askedAt && !isAside ? tellRefusal : noteFailure
      note('record', error)
    }
  }

  retryTogether(record, reload)
  askWhen(ask, reload)
  return record
}
