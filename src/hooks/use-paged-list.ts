import { computed, reactive } from 'vue'
import { usePage } from '@/kit/pages'
import { hasLoginEnded, noteFailure, tellFailure, tellRefusal, wordsOf } from '@/utils/failures'
import { isRecord } from '@/utils/form-has-value'
import { newestOnly } from '@/utils/newest-only'
import { forgetShownOn } from '@/utils/sending'
import { askWhen, type AskWhen } from './ask-when'
import { retryTogether } from './retry-together'

interface Reply<T> {
  data?: T[] | null
  /** Some services tell whether another page follows, others how many rows there are in all. Beside rows, 0 tells nothing. */
  hasMore?: boolean
  total?: number
}
/** Rows as the server gives them, bare or within its reply; nothing where there are none. */
export type PageOfRows<T> = T[] | Reply<T> | null | undefined

export interface PagedList<T> {
  items: T[]
  /** Of all pages, where the server tells, or once all are here. */
  readonly total?: number
  /** "waiting" until the first question. */
  readonly state: 'waiting' | 'loading' | 'ready' | 'failed'
  /** Why the latest question has failed, where the server says so. */
  readonly refusal?: string
  readonly isFinished: boolean
  /** The server has no row for this question. */
  readonly isEmpty: boolean
  /** The field that tells rows apart. */
  readonly key: string
  /** The next page, or again what failed. */
  loadMore(): Promise<void>
  /** Asks quietly for all that is shown: the shopper's place in the list stays. */
  reload(): Promise<void>
  /** Starts again with the first page; the old rows stay until it has come, and a refusal is told. */
  refresh(): Promise<void>
  /** For another question, such as a new filter: the old rows go at once. */
  reset(): Promise<void>
  /** Shows the rows as they will be, and takes that back when the server refuses. */
  change(rows: T[], save: () => Promise<unknown>): Promise<void>
}

export interface ListOptions<T> {
  /** A shorter page is the last, unless the server tells more: 1 where it holds as many rows as the server likes. */
  size?: number
  /**
   * What tells rows apart, unless it is their id: one that has moved on to the next page isn't shown twice. '' where nothing
   * does: rows that have no id of their own may come with that of the order or parcel that they belong to.
   */
  key?: (keyof T & string) | ''
  /** The server gives all rows at once. */
  isWhole?: boolean
  ask?: AskWhen
}

const readReply = <T>(page: PageOfRows<T>) => {
  const reply: Reply<T> = Array.isArray(page) ? { data: page } : (page ?? {})
  const data = reply.data ?? []
  if (!Array.isArray(data)) throw new TypeError('another kind of data in the place of a list')
  return { ...reply, data }
}

/**
 * The rows of a list that the server gives page by page. No promise of it rejects: a failure is the list's state,
 * and whoever asks for more asks for the same page again. Only the answer to the newest question counts.
 */
export function usePagedList<T extends object>(
  /** `isInSight`: the page takes the place of rows that the shopper sees. */
  load: (page: number, size: number, isInSight: boolean) => Promise<PageOfRows<T>>,
  { size = 10, key: named = 'id' as keyof T & string, isWhole, ask: when = 'atShow' }: ListOptions<T> = {},
): PagedList<T> {
  const key = named as keyof T & string
  let pageCount = 0
  /** The most rows to ask for at a time. */
  let most = size > 1 ? Math.max(size, 100) : 1
  /** As the server counts: with the rows that came twice. */
  let rowCount = 0
  /** Of the pages so far. */
  const contents = new Set<string>()
  /** How many of the latest pages in a row had nothing. */
  let emptyCount = 0
  /** The newest question was for the first rows on, not for more of them. */
  let isFromStart = false
  const begin = newestOnly()
  const page = usePage()

  const list: { -readonly [Name in keyof PagedList<T>]: PagedList<T>[Name] } = reactive({
    items: [] as never,
    total: undefined,
    state: 'waiting',
    isFinished: false,
    isEmpty: computed((): boolean => list.isFinished && !list.items.length),
    key,
    async loadMore() {
      if (list.state === 'failed' && isFromStart) await askAnew()
      else if ((list.state === 'ready' || list.state === 'failed') && !list.isFinished)
        await ask(pageCount + 1, pageCount + 1)
    },
    reload: askAnew,
    // Old rows would look like the answer.
    refresh: () => ask(1, 1, 1, list.items.length ? tellRefusal : noteFailure),
    reset() {
      pageCount = 0
      list.items = []
      list.isFinished = false
      return ask(1, 1)
    },
    change,
  })

  const beginChange = newestOnly()
  async function change(rows: T[], save: () => Promise<unknown>) {
    const isNewest = beginChange()
    const before = list.items
    begin() // an answer from before would take it back
    list.items = rows
    try {
      await save()
    } catch (error) {
      if (isNewest()) list.items = before
      tellFailure(error)
    }
    // Else the server doesn't hold yet what has been changed since.
    if (isNewest()) await list.reload()
  }

  function askAnew() {
    const pages = Math.max(pageCount, 1)
    const questions = Math.ceil(pages / Math.floor(most / size))
    return ask(1, questions, Math.ceil(pages / questions))
  }

  /** For a service that gives or takes no more at a time. */
  function askPageByPage() {
    most = size
    return askAnew()
  }

  /** `each`: how many pages come with one answer. */
  async function ask(from: number, to: number, each = 1, note = noteFailure): Promise<void> {
    const isNewest = begin()
    isFromStart = from === 1
    const isInSight = isFromStart && list.items.length > 0
    const askOne = (_: unknown, at: number) => load(from + at, each * size, isInSight)
    list.state = 'loading'
    list.refusal = undefined
    try {
      const pages = (await Promise.all(Array.from({ length: to - from + 1 }, askOne))).map(readReply)
      if (!isNewest()) return
      if (each > 1 && isCutShort(pages, each * size)) return await askPageByPage()
      const hasRows = take(pages, each * size, from === 1)
      pageCount = to * each
      if (!hasRows && !list.isFinished) return await ask(pageCount + 1, pageCount + 1)
      list.state = 'ready'
      if (page?.isTop.value) forgetShownOn(page.record.name)
    } catch (error) {
      if (isNewest() && each > 1 && !(error instanceof Error) && !hasLoginEnded(error)) return await askPageByPage()
      if (isNewest()) {
        list.refusal = wordsOf(error)
        list.state = 'failed'
      }
      note('list', error)
    }
  }

  /** Some services give fewer rows at a time than they are asked for. */
  function isCutShort(pages: Reply<T>[], asked: number) {
    const { hasMore, total } = pages.at(-1)!
    const count = pages.flatMap(({ data }) => data).length
    // Rows that the shopper has removed make room for those that follow, if there are any.
    const known = list.isFinished ? list.items.length : rowCount
    return count < asked * pages.length && (total ? count < total : hasMore || count < known)
  }

  /** Tells whether there were any rows. */
  function take(pages: (Reply<T> & { data: T[] })[], asked: number, isStart: boolean) {
    const answered = pages.map(({ data }) => data)
    const { hasMore, total: count } = pages.at(-1)!
    const total = count || undefined
    if (isStart) {
      rowCount = emptyCount = 0
      contents.clear()
    }
    const given = total === undefined ? answered.map(unlessRepeated) : answered
    for (const rows of given) emptyCount = rows.length ? 0 : emptyCount + 1
    const lastRows = given.at(-1)!
    rowCount += given.flat().length
    const isMoreToCome = hasMore ?? (lastRows.some(isRecord) && (total ? rowCount < total : lastRows.length >= asked))
    list.isFinished = isWhole || !isMoreToCome || emptyCount > 1 // some promise more for ever
    list.total = total ?? (list.isFinished ? rowCount : undefined)
    const rows = given.flat().filter(isRecord) // a broken row costs no other
    if (isStart) list.items = newRows(rows)
    else list.items.push(...newRows(rows, list.items))
    return rows.length > 0
  }

  /** Where nobody counts, some services give their last page again and again. */
  function unlessRepeated(rows: T[]) {
    const content = rows.map((row) => row?.[key] || JSON.stringify(row)).join()
    if (contents.has(content)) return []
    contents.add(content)
    return rows
  }

  function newRows(rows: T[], shown: T[] = []) {
    const seen = new Set(shown.map((row) => String(row[key])))
    return rows.filter((row) => !row[key] || seen.size < seen.add(String(row[key])).size)
  }

  retryTogether(list, list.reload)
  askWhen(when, list.reload)
  return list
}
