import { inject, onScopeDispose, provide, watch, type Ref } from 'vue'
import type { ModuleRows } from '@/api/cms'
import type { Id } from '@/api/types'
import { type PagedList, type PageOfRows, usePagedList, useRetry, useScreenPosition } from '@/hooks'
import { replacesVisibleRowsKey } from '@/components/list/place-rows'
import { usePage } from '@/kit/pages'
import { rowsBeforeReloadKey } from './page-data'

type Details = () => Promise<unknown>

const rowsOfPage = <T>(page: PageOfRows<T>): T[] => (Array.isArray(page) ? page : (page?.data ?? []))

/**
 * Loads the rows of a block on a retailer-made page, such as its coupons. The first rows load at once, further ones by
 * `loadMoreOnScroll` or `loadMoreOnSidewaysScroll`. When the page is reloaded, the old rows stay visible until the new
 * ones have loaded.
 *
 *   const list = useBlockRows(moduleId, async (page) => {
 *     const { data } = await queryModuleCouponPage({ moduleId, currentPage: page, itemsPerPage: 10 })
 *     return toModulePage(data, page)
 *   })
 *
 * `details` loads data from other services, such as prices, and writes them onto `reactive(row)`. New rows are shown
 * before their details have loaded, but rows that replace visible ones only with their details.
 */
export function useBlockRows<T extends object>(
  moduleId: Id | undefined,
  load: (page: number) => Promise<PageOfRows<T> & { details?: Details }>,
  key?: keyof T & string,
): PagedList<T> {
  /**
   * Number of further pages of rows that load together with the first one, so that the page keeps its scroll position
   * when it is reloaded.
   */
  let extraPages = 0
  let isStarted = false
  const scroller = usePage()?.scroller
  async function loadFirstPages() {
    const first = await load(1)
    const size = rowsOfPage(first).length
    const isFarDown = !isStarted && size > 0 && (scroller?.value?.scrollTop ?? 0) > window.innerHeight
    isStarted = true
    if (!list.items.length) extraPages = 0
    else if (isFarDown) extraPages = Math.ceil(list.items.length / size) - 1
    if (!extraPages) return first
    const pages = [first, ...(await Promise.all(Array.from({ length: extraPages }, (_, index) => load(index + 2))))]
    const loadDetails = () => Promise.all(pages.map((page) => page.details?.()))
    return { ...pages.at(-1)!, data: pages.flatMap(rowsOfPage), details: loadDetails }
  }

  async function loadPage(page: number, _size: number, isInSight: boolean) {
    const rows = await (page > 1 ? load(page + extraPages) : loadFirstPages())
    if (isInSight) await rows.details?.()
    else if (rows.details) loadDetailsWithRetry(rows.details)
    return rows
  }
  let failedDetails: Details[] = []
  const detailsRetry = useRetry(() => failedDetails.splice(0).forEach(loadDetailsWithRetry))
  function loadDetailsWithRetry(details: Details) {
    details().then(
      () => failedDetails.length || detailsRetry.stopRetrying(),
      (error) => {
        failedDetails.push(details)
        detailsRetry.scheduleRetry(error)
      },
    )
  }
  const list: PagedList<T> = usePagedList<T>(loadPage, { key, size: 1, loads: 'later' })
  const rowsBefore = inject(rowsBeforeReloadKey, undefined)
  if (moduleId !== undefined) {
    list.items = (rowsBefore?.get(moduleId) as T[] | undefined) ?? []
    provide(replacesVisibleRowsKey, list.items.length > 0)
    onScopeDispose(() => rowsBefore?.set(moduleId, list.items))
  }
  const retry = useRetry(() => list.loadMore())
  watch(
    () => list.state,
    (state) => {
      if (state === 'failed') retry.scheduleRetry()
      else if (state === 'ready') retry.stopRetrying()
    },
    { flush: 'sync' },
  )
  void list.refresh()
  return list
}

/**
 * Returns a page of rows for `usePagedList`. `hasMore` says whether another page follows. If `hasMore` is missing, the
 * list ends with the first page that contains no new rows.
 */
export const toPageOfRows = <T>(rows: T[] | null | undefined, hasMore: boolean | undefined, details?: Details) => ({
  data: rows,
  hasMore,
  details,
})

/** Returns a page of a module's rows for `usePagedList`. For a module without rows, the server may send `null`. */
export const toModulePage = <T>(data: ModuleRows<T> | null, page: number) =>
  toPageOfRows(data?.listObj, page < (data?.totalPage ?? 0))

/**
 * Loads the next page of rows when the end of the block is less than 500 px below the screen. A fast scroll loads it
 * earlier, or else it would stop at the end.
 */
export function loadMoreOnScroll(
  root: Ref<HTMLElement | null>,
  list: PagedList<object>,
  mayLoadMore: () => boolean = () => true,
): void {
  const canLoadMore = () => !list.isFinished && mayLoadMore()
  const checkPosition = useScreenPosition(
    root,
    ({ bottom }, isNewScroll, speed) => {
      const distanceAhead = isNewScroll ? 0 : Math.min(Math.max(speed * 600, 0), 4 * window.innerHeight)
      const isNear = bottom - window.innerHeight - distanceAhead < 500
      // Requests a failed page only once for each scroll, not at every scroll event.
      if (isNear && (list.state !== 'failed' || isNewScroll)) void list.loadMore()
    },
    canLoadMore,
  )
  watch(
    () => list.state !== 'loading' && canLoadMore(),
    (isWaiting) => isWaiting && checkPosition(),
    { flush: 'post' },
  )
}

/**
 * Loads the next page when a row that scrolls sideways is near its end. Use it as
 * `@scroll.passive="loadMoreOnSidewaysScroll($event, list)"`.
 */
export function loadMoreOnSidewaysScroll({ currentTarget }: Event, list: PagedList<object>): void {
  const { scrollLeft, clientWidth, scrollWidth } = currentTarget as HTMLElement
  if (scrollLeft + clientWidth > scrollWidth - 200) void list.loadMore()
}
