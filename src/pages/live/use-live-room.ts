import { computed, ref, shallowRef, watch } from 'vue'
import { liveStatuses } from '@/api/codes/live'
import type { LiveCustomMessage } from '@/api/live-chat'
import { imSig, liveDataInfo, liveinfo, liveNoticeGet, liveProductCount, type LiveInfo } from '@/api/live-room'
import type { Id } from '@/api/types'
import { useRecord, useTicker } from '@/hooks'
import { onHide, onShow, onUnload } from '@/kit/pages'
import { useLoginStore } from '@/store/modules/login'
import { logUnlessRefused } from '@/utils/failures'
import { minCache } from '@/utils/min-cache'
import { userBehaviorTrackAjax } from '@/utils/track'
import { imInit, type LiveChat, type LiveChatLine } from './live-chat'
import { useHostFollow } from './use-host-follow'
import { useLiveGoods } from './use-live-goods'
import { useLiveLikes } from './use-live-likes'

const longestMessageList = 200

/** Reason why a live room shows no video: the live stream hasn't started, is paused or has ended. */
export type LiveAbsenceReason = 'before' | 'pause' | 'end'

const absenceReasonOf = ({ status, pauseTime }: LiveInfo): LiveAbsenceReason | undefined => {
  if (status === liveStatuses.announced) return 'before'
  if (status === liveStatuses.ended) return 'end'
  return Number(pauseTime || 0) === 0 ? undefined : 'pause' // `pauseTime` is 0 or a time, as a number or as text
}

/**
 * Returns the state of a live room and its chat. Members are in the chat only while the room's page is shown. Guests
 * are never in the chat.
 */
export function useLiveRoom(liveId: Id, restartStream: () => void) {
  const login = useLoginStore()
  const trackLiveEvent = (ev: string) => userBehaviorTrackAjax({ ev, live_id: liveId })

  const absence = ref<LiveAbsenceReason>()
  const watchNum = ref<number>()
  const msgList = shallowRef<(LiveChatLine & { id: number })[]>([])
  const content = ref('')

  /**
   * Time in ms at which the chat last reported a start, pause or end of the stream. A record that was requested earlier
   * doesn't overwrite this state.
   */
  let stateReportedAt = 0
  /**
   * Whether some of the room's data couldn't be loaded. The room's data are then requested again when the live stream's
   * record is next loaded.
   */
  let isIncomplete = false
  const live = useRecord(() => liveinfo({ liveId }))
  const goods = useLiveGoods(() => liveId)
  watch(
    () => live.requestedAt!,
    (requestedAt) => {
      if (requestedAt > stateReportedAt) absence.value = live.data && absenceReasonOf(live.data)
      if (isIncomplete) loadRoomData()
    },
  )

  let chat: LiveChat | undefined
  /** Reason why the viewer can't send chat messages, if the server gave one. */
  const chatRefusal = ref<string>()
  const likes = useLiveLikes(async (praise) => (await chat?.sendCustomMessage(praise)) ?? false)

  const productCount = ref<number>()
  async function loadProductCount() {
    productCount.value = (await liveProductCount({ liveId })).data?.count
  }
  async function loadLikeAndViewerCounts() {
    const { data } = await liveDataInfo({ liveId })
    likes.updateTotal(data?.giveLikeNum ?? 0)
    watchNum.value = data?.watchNum ?? watchNum.value ?? 0
  }
  async function loadNotice() {
    content.value ||= (await liveNoticeGet()).data.content ?? ''
  }

  const follow = useHostFollow(live, (isOn) => trackLiveEvent(isOn ? 'live_follow' : 'live_undo_follow'))

  let messageCount = 0
  const waitingMessages: typeof msgList.value = []
  /**
   * Shows a chat message after 150 ms, together with those that arrive in the meantime. In a crowded room, phones
   * couldn't keep up if each message were shown by itself.
   */
  function showChatMessage(line: LiveChatLine) {
    if (waitingMessages.push({ ...line, id: ++messageCount }) > 1) return
    setTimeout(() => (msgList.value = [...msgList.value, ...waitingMessages.splice(0)].slice(-longestMessageList)), 150)
  }

  function customMessageReceived({ type, likeCount, liveData, productNum }: Partial<LiveCustomMessage>) {
    if (type === 'praise') likes.addOthersLikes(likeCount || 1)
    if (type === 'pause' || type === 'end' || type === 'start') stateReportedAt = Date.now()
    if (type === 'pause' || type === 'end') absence.value = type
    if (type === 'start') restartVideo()
    if (type === 'getLiveProductNum') {
      productCount.value = productNum
      void goods.reload()
    }
    if (type === 'liveData' && liveData) {
      if (liveData.praiseCount != null) likes.updateTotal(liveData.praiseCount)
      watchNum.value = liveData.currentMemberCount || watchNum.value
    }
  }

  function loadRoomData() {
    isIncomplete = false
    void goods.reload()
    for (const loadPart of [loadProductCount, loadLikeAndViewerCounts, loadNotice])
      loadPart().catch((error) => {
        isIncomplete = true
        logUnlessRefused('live room', error)
      })
  }
  function enterRoom() {
    loadRoomData()
    if (chat || !login.isLoggedIn) return
    let hasJoinedBefore = false
    chat = imInit({
      SDKAppID: minCache.get('appInfo')?.liveConfig?.sdkAppId,
      roomId: liveId,
      async sign() {
        const [{ data }] = await Promise.all([imSig(), login.userInfo.nickname || login.getUserInfo()])
        return { ...data, nickname: login.userInfo.nickname }
      },
      async joined() {
        await likes.flush()
        // Reloads all data after a lost connection, since the chat server doesn't send missed changes later.
        if (hasJoinedBefore) {
          loadRoomData()
          void live.reload()
        }
        hasJoinedBefore = true
      },
      refused: (reason) => (chatRefusal.value = reason),
      textMessageReceivedHandle: showChatMessage,
      customMessageReceivedHandle: customMessageReceived,
      groupListUpdate({ memberCount }) {
        if (memberCount) watchNum.value = memberCount
      },
    })
  }
  let isInside = false
  function leaveRoom() {
    if (!isInside) return
    isInside = false
    void likes.flush()
    const chatToLeave = chat
    chat = undefined
    void chatToLeave?.leaveRoom()
    trackLiveEvent('live_leave')
  }
  onShow(() => {
    isInside = true
    enterRoom()
  })
  onHide(leaveRoom)
  onUnload(leaveRoom)

  /**
   * Reloads the record every 4 s while the stream is broken. Guests depend on this, since they aren't in the chat,
   * which announces the host's pauses.
   */
  const retry = useTicker(4000, async () => {
    await live.reload()
    if (!retry.isOn()) return // a late response mustn't interrupt a picture that has come back meanwhile
    if (!absence.value) restartVideo()
    if (absence.value === 'end') retry.stop()
  })
  watch(() => !!live.data?.playAddress, retry.stop) // once the stream has an address, the player starts by itself
  function restartVideo() {
    absence.value = undefined
    retry.stop()
    restartStream()
  }

  return {
    live,
    absence,
    watchNum,
    msgList,
    content,
    likes,
    chatRefusal,
    productList: goods.productList,
    goodsRefusal: goods.refusal,
    productCount: computed(() => productCount.value ?? goods.productList.value?.length),
    ...follow,
    /** Whether the follow button is shown. Guests don't see it, since only members can follow. */
    flowShow: computed(() => login.isLoggedIn && follow.isStateLoaded.value && follow.flowShow.value),
    likeHandle() {
      likes.countOwnLike()
      trackLiveEvent('live_like')
    },
    handleBrokenStream() {
      void live.reload()
      retry.start()
    },
    /**
     * Reloads the live stream's record as soon as the video waits for data. The record may already say that the host
     * has left, while players take long to report a broken stream.
     */
    async handleStalledStream() {
      await live.reload()
      if (absence.value) retry.start()
    },
    /** Sends a chat message. Rejects if the server refuses the message or can't be reached. */
    async sendMessage(text: string) {
      if (!chat) throw new Error('nobody is in the room')
      await chat.sendTextMessage(text)
      showChatMessage({ nickname: login.userInfo.nickname ?? '', text, isOwn: true })
      trackLiveEvent('live_comment')
    },
  }
}
