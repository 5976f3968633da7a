import { computed, reactive } from 'vue'
import { usePage } from '@/kit/pages'
import { hasLoginExpired, logUnlessRefused, showError, showRefusal, messageOf } from '@/utils/failures'
import { isPlainObject } from '@/utils/form-has-value'
import { newestOnly } from '@/utils/newest-only'
import { forgetUnsettledShownOn } from '@/utils/sending'
import { loadWhen, type LoadWhen } from './load-when'
import { retryFailedTogether } from './retry-failed-together'
import { useHasLeft } from './use-has-left'

interface RowsResponse<T> {
  data?: T[] | null
  /** Whether another page follows. Some services send `hasMore`, others `total`. */
  hasMore?: boolean
  /** Number of rows in all pages. If a response has rows and a `total` of 0, the number is unknown. */
  total?: number
}
/**
 * Page of rows as the server sends it: the rows alone, or as `data` of a response. `null` and `undefined` mean that
 * there are no rows.
 */
export type PageOfRows<T> = T[] | RowsResponse<T> | null | undefined

export interface PagedList<T> {
  items: T[]
  /** Number of rows in all pages. `undefined` until the server has sent this number or all pages are loaded. */
  readonly total?: number
  /** `waiting` means that nothing has been requested yet. */
  readonly state: 'waiting' | 'loading' | 'ready' | 'failed'
  /** Message with which the server has refused the latest request. */
  readonly refusal?: string
  readonly isFinished: boolean
  /** Whether all pages are loaded and there are no rows. */
  readonly isEmpty: boolean
  /** Name of the field that identifies a row. */
  readonly key: string
  /** Loads the next page, or repeats the request that has failed. */
  loadMore(): Promise<void>
  /**
   * Reloads all pages that are shown. The old rows stay until the new ones arrive, so that the shopper keeps their
   * place in the list.
   */
  reload(): Promise<void>
  /**
   * Loads the first page again and drops the others, such as when the shopper pulls the list down. The old rows stay
   * until the new ones arrive, and a refusal is shown.
   */
  refresh(): Promise<void>
  /** Removes all rows and loads the first page, such as after a change of the filter. */
  reset(): Promise<void>
  /**
   * Shows the new rows at once while `save` sends the change to the server. If `save` fails, the old rows return and
   * the error is shown. In both cases, the list is then reloaded.
   */
  change(rows: T[], save: () => Promise<unknown>): Promise<void>
}

export interface ListOptions<T> {
  /**
   * Number of rows to request per page. A page with fewer rows is the last, unless the server says that more follow. If
   * 1, the service itself decides how many rows a page has.
   */
  size?: number
  /**
   * Name of the field that identifies a row, `id` by default. Rows whose key is already in the list are left out, since
   * a row may move on to the next page while the shopper reads. Set '' if no field identifies a row, such as when
   * several rows have the `id` of their common order.
   */
  key?: (keyof T & string) | ''
  /** Whether the server sends all rows at once. */
  isWhole?: boolean
  loads?: LoadWhen
}

const rowsResponseOf = <T>(page: PageOfRows<T>) => {
  const response: RowsResponse<T> = Array.isArray(page) ? { data: page } : (page ?? {})
  const data = response.data ?? []
  if (!Array.isArray(data)) throw new TypeError('another kind of data in the place of a list')
  return { ...response, data }
}

/**
 * Loads a list page by page. `mRefreshList` shows the list, and calls `loadMore` when the shopper comes near its end.
 *
 *   const orders = usePagedList((page, size) => getOrders({ currentPage: page, itemsPerPage: size }))
 *
 * The functions of the list never reject: if a request fails, `state` is "failed", and `loadMore` repeats the request.
 * Responses to older requests are ignored.
 */
export function usePagedList<T extends object>(
  /** `isInSight` is true if the response will replace rows that the shopper sees. */
  load: (page: number, size: number, isInSight: boolean) => Promise<PageOfRows<T>>,
  { size = 10, key: named = 'id' as keyof T & string, isWhole, loads: when = 'atShow' }: ListOptions<T> = {},
): PagedList<T> {
  const key = named as keyof T & string
  let pageCount = 0
  /** Largest number of rows to request at once. */
  let mostRows = size > 1 ? Math.max(size, 100) : 1
  /** Number of rows that the server has sent. A row that came on two pages is counted twice. */
  let rowCount = 0
  /** Contents of the pages received so far. A page that the server sends again is recognised by them. */
  const contents = new Set<string>()
  /** Number of empty pages received since the last page with rows. */
  let emptyCount = 0
  /** Whether the latest request began at the first page. */
  let isFromStart = false
  const beginRequest = newestOnly()
  const page = usePage()
  const hasLeft = useHasLeft()

  const list: { -readonly [Name in keyof PagedList<T>]: PagedList<T>[Name] } = reactive({
    items: [] as never,
    total: undefined,
    state: 'waiting',
    isFinished: false,
    isEmpty: computed((): boolean => list.isFinished && !list.items.length),
    key,
    async loadMore() {
      if (list.state === 'failed' && isFromStart) await reloadLoadedPages()
      else if ((list.state === 'ready' || list.state === 'failed') && !list.isFinished)
        await requestPages(pageCount + 1, pageCount + 1)
    },
    reload: reloadLoadedPages,
    // Shows a refusal if there are old rows, since they would look like the result of the refresh.
    refresh: () => requestPages(1, 1, 1, list.items.length ? showRefusal : logUnlessRefused),
    reset() {
      pageCount = 0
      list.items = []
      list.isFinished = false
      return requestPages(1, 1)
    },
    change: changeRows,
  })

  const beginChange = newestOnly()
  /** Rows from before each change that has failed, by the rows that this change showed. */
  const rowsBefore = new WeakMap<T[], T[]>()
  async function changeRows(rows: T[], save: () => Promise<unknown>) {
    const isNewest = beginChange()
    const before = list.items
    beginRequest() // ignores responses to earlier requests, since they lack the change
    list.items = rows
    const shown = list.items
    try {
      await save()
    } catch (error) {
      const savedRows = rowsBefore.get(before) ?? before
      rowsBefore.set(shown, savedRows)
      if (isNewest()) list.items = savedRows
      showError(error)
    }
    // Reloads only after the newest change, since the server's rows are out of date while that change is being saved.
    if (isNewest()) await list.reload()
  }

  function reloadLoadedPages() {
    const pages = Math.max(pageCount, 1)
    const requestCount = Math.ceil(pages / Math.floor(mostRows / size))
    return requestPages(1, requestCount, Math.ceil(pages / requestCount))
  }

  /** Reloads the list with one request per page, for services that can't send several pages at once. */
  function reloadPageByPage() {
    mostRows = size
    return reloadLoadedPages()
  }

  /** Sends the requests number `from` to `to` at the same time. Each request asks for `each` pages at once. */
  async function requestPages(from: number, to: number, each = 1, report = logUnlessRefused): Promise<void> {
    const isNewest = beginRequest()
    isFromStart = from === 1
    const isInSight = isFromStart && list.items.length > 0
    const sendRequest = (_: unknown, index: number) => load(from + index, each * size, isInSight)
    list.state = 'loading'
    list.refusal = undefined
    try {
      const pages = (await Promise.all(Array.from({ length: to - from + 1 }, sendRequest))).map(rowsResponseOf)
      if (!isNewest()) return
      if (each > 1 && hasTooFewRows(pages, each * size)) return await reloadPageByPage()
      const hasRows = putRowsIntoList(pages, each * size, from === 1)
      pageCount = to * each
      if (!hasRows && !list.isFinished) return await requestPages(pageCount + 1, pageCount + 1)
      list.state = 'ready'
      // A popup over the list, such as a form, may hide the result.
      if (page?.isTop.value && !page.layers.size) forgetUnsettledShownOn(page.record.name)
    } catch (error) {
      if (isNewest() && each > 1 && !(error instanceof Error) && !hasLoginExpired(error))
        return await reloadPageByPage()
      if (isNewest()) {
        list.refusal = messageOf(error)
        list.state = 'failed'
      }
      const reportOrLog = hasLeft() ? logUnlessRefused : report
      reportOrLog('list', error)
    }
  }

  /**
   * Whether the server has sent fewer rows than requested although there are more. Some services limit the rows per
   * response.
   */
  function hasTooFewRows(pages: RowsResponse<T>[], requestedCount: number) {
    const { hasMore, total } = pages.at(-1)!
    const count = pages.flatMap(({ data }) => data).length
    // Smallest number of rows in a complete response. If the whole list was loaded, this is the number of rows that are
    // still in the list, since the shopper may have deleted some.
    const known = list.isFinished ? list.items.length : rowCount
    return count < requestedCount * pages.length && (total ? count < total : hasMore || count < known)
  }

  /** Puts the received rows into the list. Returns whether there were any rows. */
  function putRowsIntoList(pages: (RowsResponse<T> & { data: T[] })[], requestedCount: number, isStart: boolean) {
    const receivedPages = pages.map(({ data }) => data)
    const { hasMore, total: count } = pages.at(-1)!
    const total = count || undefined
    if (isStart) {
      rowCount = emptyCount = 0
      contents.clear()
    }
    const newPages = total === undefined ? receivedPages.map(rowsUnlessRepeated) : receivedPages
    for (const rows of newPages) emptyCount = rows.length ? 0 : emptyCount + 1
    const lastRows = newPages.at(-1)!
    rowCount += newPages.flat().length
    const isMoreToCome =
      hasMore ?? (lastRows.some(isPlainObject) && (total ? rowCount < total : lastRows.length >= requestedCount))
    // Stops after two empty pages: some services always say that more follow.
    list.isFinished = isWhole || !isMoreToCome || emptyCount > 1
    list.total = total ?? (list.isFinished ? rowCount : undefined)
    const rows = newPages.flat().filter(isPlainObject) // skips rows that aren't objects
    if (isStart) list.items = withoutKnownRows(rows)
    else list.items.push(...withoutKnownRows(rows, list.items))
    return rows.length > 0
  }

  /**
   * Returns no rows if the same page has come before. Some services without a `total` repeat their last page for ever.
   */
  function rowsUnlessRepeated(rows: T[]) {
    const content = rows.map((row) => row?.[key] || JSON.stringify(row)).join()
    if (contents.has(content)) return []
    contents.add(content)
    return rows
  }

  function withoutKnownRows(rows: T[], shown: T[] = []) {
    const seen = new Set(shown.map((row) => String(row[key])))
    return rows.filter((row) => !row[key] || seen.size < seen.add(String(row[key])).size)
  }

  retryFailedTogether(list, list.reload)
  loadWhen(when, list.reload)
  return list
}
