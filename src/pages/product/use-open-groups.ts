import { onScopeDispose, reactive, watch } from 'vue'
import { getCollageCanJoinList, getCollageMessageList, type CollageMessage, type CollageOpenGroup } from '@/api/collage'
import type { Id } from '@/api/types'
import { onHide, onShow, usePage } from '@/kit/pages'
import { logUnlessRefused } from '@/utils/failures'

const groupsInterval = 3300
const messagesInterval = 10_000

interface Feed {
  collageMessageList: CollageMessage[]
  collageCanJoinList: CollageOpenGroup[]
  collageCanJoinPage: number
}
const emptyFeed = (): Feed => ({ collageMessageList: [], collageCanJoinList: [], collageCanJoinPage: 1 })

/**
 * Loads the open groups of a group purchase, and messages about members who have just founded or joined a group. Both
 * are requested again and again, as long as the page is visible.
 */
export function useOpenGroups(groupBuy: () => { skuId: Id; hermesId: Id } | undefined) {
  const ownPage = usePage()
  const feed = reactive(emptyFeed())
  /** Changes each time the requests start or stop. Responses to earlier requests are then ignored. */
  let runNumber = 0
  const timers = new Set<ReturnType<typeof setTimeout>>()

  function stopRequests() {
    runNumber++
    timers.forEach(clearTimeout)
    timers.clear()
  }

  function startRequests() {
    stopRequests()
    const query = groupBuy()
    if (!query || ownPage?.isTop.value === false) return
    const ownRun = runNumber

    /** Repeats a request. `handleRows` returns the pause before the next request, in ms. */
    async function repeatRequest<Row>(
      request: () => Promise<{ data: Row[] | null }>,
      handleRows: (rows: Row[]) => number,
    ) {
      let pause = messagesInterval
      try {
        const { data } = await request()
        if (ownRun === runNumber) pause = handleRows(data ?? [])
      } catch (error) {
        logUnlessRefused('open groups', error)
      }
      if (ownRun === runNumber) timers.add(setTimeout(() => void repeatRequest(request, handleRows), pause))
    }

    let page = 1
    /**
     * Codes of the groups that were received since the requests last began with the first group. A group that is no
     * longer open disappears only after all groups were requested again, since somebody may be reading its row.
     */
    const receivedCodes = new Set<string>()
    void repeatRequest(
      () => getCollageMessageList(query),
      (messages) => {
        feed.collageMessageList = messages
        return Math.max(messagesInterval, groupsInterval * messages.length)
      },
    )
    void repeatRequest(
      () => getCollageCanJoinList({ ...query, page, limit: 2 }),
      (groups) => {
        const wasReceived = ({ code }: CollageOpenGroup) => receivedCodes.has(code)
        // After the last page, some services return no groups, and others return the last page again.
        if (groups.every(wasReceived)) {
          const pause = page === 1 ? groupsInterval : 0
          feed.collageCanJoinList = feed.collageCanJoinList.filter(wasReceived)
          receivedCodes.clear()
          page = 1
          return pause
        }
        const rows = new Map(feed.collageCanJoinList.map((group) => [group.code, group]))
        for (const group of groups) {
          rows.set(group.code, group)
          receivedCodes.add(group.code)
        }
        feed.collageCanJoinList = [...rows.values()]
        feed.collageCanJoinPage = page++
        return groupsInterval
      },
    )
  }

  watch(
    () => JSON.stringify(groupBuy()),
    () => {
      Object.assign(feed, emptyFeed())
      startRequests()
    },
  )
  onShow(startRequests)
  onHide(stopRequests)
  onScopeDispose(stopRequests)
  return feed
}
