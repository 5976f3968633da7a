import { onScopeDispose, reactive, watch } from 'vue'
import { getCollageCanJoinList, getCollageMessageList, type CollageMessage, type CollageOpenGroup } from '@/api/collage'
import type { Id } from '@/api/types'
import { onHide, onShow } from '@/kit/pages'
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
    if (!asked) return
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
        const isKnown = ({ code }: CollageOpenGroup) => feed.collageCanJoinList.some((one) => one.code === code)
        // Past the end some services answer nothing, others the last page again.
        if (page > 1 && groups.every(isKnown)) {
          page = 1
          return 0
        }
        feed.collageCanJoinList = page === 1 ? groups : [...feed.collageCanJoinList, ...groups]
        feed.collageCanJoinPage = page
        if (groups.length) page++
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
