import { onScopeDispose, reactive, watch } from 'vue'
import { getCollageCanJoinList, getCollageMessageList, type CollageMessage, type CollageOpenGroup } from '@/api/collage'
import type { Id } from '@/api/types'
import { onHide, onShow, usePage } from '@/kit/pages'
import { noteFailure } from '@/utils/failures'

const groupsShown = 3300
const messagesRest = 10_000

interface Feed {
  collageMessageList: CollageMessage[]
  collageCanJoinList: CollageOpenGroup[]
  collageCanJoinPage: number
}
const silence = (): Feed => ({ collageMessageList: [], collageCanJoinList: [], collageCanJoinPage: 1 })

/** Who has just joined a group, and which groups are open: asked again and again while the page is on top. */
export function useGroupFeed(groupBuy: () => { skuId: Id; hermesId: Id } | undefined) {
  const own = usePage()
  const feed = reactive(silence())
  /** Raised when what runs is out of date; its replies are dropped then. */
  let run = 0
  const timers = new Set<ReturnType<typeof setTimeout>>()

  function stop() {
    run++
    timers.forEach(clearTimeout)
    timers.clear()
  }

  function start() {
    stop()
    const asked = groupBuy()
    if (!asked || own?.isTop.value === false) return
    const mine = run

    /** `take` answers how long to wait before the next question. */
    async function repeat<Row>(ask: () => Promise<{ data: Row[] | null }>, take: (rows: Row[]) => number) {
      let pause = messagesRest
      try {
        const { data } = await ask()
        if (mine === run) pause = take(data ?? [])
      } catch (error) {
        noteFailure('open groups', error)
      }
      if (mine === run) timers.add(setTimeout(() => void repeat(ask, take), pause))
    }

    let page = 1
    /** What this round has told of. A row stays until a whole round has passed without it: somebody may be reading it. */
    const told = new Set<string>()
    void repeat(
      () => getCollageMessageList(asked),
      (messages) => {
        feed.collageMessageList = messages
        return Math.max(messagesRest, groupsShown * messages.length)
      },
    )
    void repeat(
      () => getCollageCanJoinList({ ...asked, page, limit: 2 }),
      (groups) => {
        const isTold = ({ code }: CollageOpenGroup) => told.has(code)
        // Past the end some services answer nothing, others the last page again.
        if (groups.every(isTold)) {
          const pause = page === 1 ? groupsShown : 0
          feed.collageCanJoinList = feed.collageCanJoinList.filter(isTold)
          told.clear()
          page = 1
          return pause
        }
        const rows = new Map(feed.collageCanJoinList.map((group) => [group.code, group]))
        for (const group of groups) {
          rows.set(group.code, group)
          told.add(group.code)
        }
        feed.collageCanJoinList = [...rows.values()]
        feed.collageCanJoinPage = page++
        return groupsShown
      },
    )
  }

  watch(
    () => JSON.stringify(groupBuy()),
    () => {
      Object.assign(feed, silence())
      start()
    },
  )
  onShow(start)
  onHide(stop)
  onScopeDispose(stop)
  return feed
}
