import { inject, onScopeDispose, provide, watch, type Ref } from 'vue'
import type { ModuleRows } from '@/api/cms'
import type { Id } from '@/api/types'
import { type PagedList, type PageOfRows, usePagedList, useScreenPlace } from '@/hooks'
import { wasInSight } from '@/components/list/place-rows'
import { usePage } from '@/kit/pages'
import { keptRows } from './page'
import { useRetry } from './use-retry'

type Details = () => Promise<unknown>

const rowsOf = <T>(page: PageOfRows<T>): T[] => (Array.isArray(page) ? page : (page?.data ?? []))

/**
 * The rows of a data block: page 1 at once, then as many as `growWithPage` or `growSideways` ask for. A refetched page
 * makes its data blocks anew; the old rows stay in sight until the new ones have come.
 *
 *   const list = useBlockRows(moduleId, async (page) => {
 *     const { data } = await queryModuleCouponPage({ moduleId, currentPage: page, itemsPerPage: 10 })
 *     return modulePage(data, page)
 *   })
 *
 * What other services know of the rows (prices, live rooms) is written onto `reactive(row)` whenever it comes. Rows show
 * before these `details`, which are asked for until they come, but those in sight are only replaced by complete ones.
 */
export function useBlockRows<T extends object>(
  moduleId: Id | undefined,
  load: (page: number) => Promise<PageOfRows<T> & { details?: Details }>,
  key?: keyof T & string,
): PagedList<T> {
  /** Who is far down the page while it is fetched anew keeps their place: so many pages come along with the first. */
  let more = 0
  let isStarted = false
  const scroller = usePage()?.scroller
  async function loadStart() {
    const first = await load(1)
    const size = rowsOf(first).length
    const isFarDown = !isStarted && size > 0 && (scroller?.value?.scrollTop ?? 0) > window.innerHeight
    isStarted = true
    if (!list.items.length) more = 0
    else if (isFarDown) more = Math.ceil(list.items.length / size) - 1
    if (!more) return first
    const pages = [first, ...(await Promise.all(Array.from({ length: more }, (_, at) => load(at + 2))))]
    const details = () => Promise.all(pages.map((page) => page.details?.()))
    return { ...pages.at(-1)!, data: pages.flatMap(rowsOf), details }
  }

  async function loadPage(page: number, _size: number, isInSight: boolean) {
    const rows = await (page > 1 ? load(page + more) : loadStart())
    if (isInSight) await rows.details?.()
    else if (rows.details) addDetails(rows.details)
    return rows
  }
  let missing: Details[] = []
  const detailsRetry = useRetry(() => missing.splice(0).forEach(addDetails))
  function addDetails(details: Details) {
    details().then(
      () => missing.length || detailsRetry.rest(),
      (error) => {
        missing.push(details)
        detailsRetry.later(error)
      },
    )
  }
  const list: PagedList<T> = usePagedList<T>(loadPage, { key, size: 1, ask: 'later' })
  const kept = inject(keptRows, undefined)
  if (moduleId !== undefined) {
    list.items = (kept?.get(moduleId) as T[] | undefined) ?? []
    provide(wasInSight, list.items.length > 0)
    onScopeDispose(() => kept?.set(moduleId, list.items))
  }
  const retry = useRetry(() => list.loadMore())
  watch(
    () => list.state,
    (state) => {
      if (state === 'failed') retry.later()
      else if (state === 'ready') retry.rest()
    },
    { flush: 'sync' },
  )
  void list.refresh()
  return list
}

/** Most CMS services only tell whether another page follows. Where that isn't known, one without new rows is the end. */
export const pageOf = <T>(rows: T[] | null | undefined, hasMore: boolean | undefined, details?: Details) => ({
  data: rows,
  hasMore,
  details,
})

/** The rows of a module as the server gives them; for a module without any it may give nothing. */
export const modulePage = <T>(data: ModuleRows<T> | null, page: number) =>
  pageOf(data?.listObj, page < (data?.totalPage ?? 0))

/**
 * Asks for the next page when the block's end is less than 500 px below the screen, whatever scrolls it. A fling would
 * be there before the rows and stop dead, so what it will cover in the next 0.6 s counts as on the screen.
 */
export function growWithPage(
  root: Ref<HTMLElement | null>,
  list: PagedList<object>,
  canGrow: () => boolean = () => true,
): void {
  const isGrowing = () => !list.isFinished && canGrow()
  const look = useScreenPlace(
    root,
    ({ bottom }, isNewScroll, speed) => {
      const wayAhead = isNewScroll ? 0 : Math.min(Math.max(speed * 600, 0), 4 * window.innerHeight)
      const isNear = bottom - window.innerHeight - wayAhead < 500
      // A page that failed waits for the next scroll.
      if (isNear && (list.state !== 'failed' || isNewScroll)) void list.loadMore()
    },
    isGrowing,
  )
  watch(
    () => list.state !== 'loading' && isGrowing(),
    (isWaiting) => isWaiting && look(),
    { flush: 'post' },
  )
}

/** For a row that is scrolled sideways: `@scroll.passive="growSideways($event, list)"`. */
export function growSideways({ currentTarget }: Event, list: PagedList<object>): void {
  const { scrollLeft, clientWidth, scrollWidth } = currentTarget as HTMLElement
  if (scrollLeft + clientWidth > scrollWidth - 200) void list.loadMore()
}
