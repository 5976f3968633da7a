import { computed, reactive } from 'vue'
import { commentLike, commentLikeDelete } from '@/api/comment'
import { commonFollowAdd, commonFollowDelete } from '@/api/common'
import { favoriteProductAdd, favoriteProductDelete, favoriteStoreAdd, favoriteStoreDelete } from '@/api/favorite'
import { likeAdd, likeDelete } from '@/api/post'
import { subScribeAdd, subscribleLiveAdd, subscribleLiveDelete } from '@/api/live'
import { postDetailApi } from '@/api/post-detail'
import type { Id } from '@/api/types'
import { useLoginGate } from '@/hooks'
import { showTapError } from '@/utils/failed-tap'
import { minCache } from '@/utils/min-cache'

/**
 * Pairs of requests for everything that a member can like, add to the favourites, follow or be reminded of. The first
 * request switches this on, the second switches it off.
 */
const requests = {
  product: [
    (entityId: Id) => favoriteProductAdd({ entityId }),
    (entityId: Id) => favoriteProductDelete({ entityIds: [entityId] }),
  ],
  store: [
    (entityId: Id) => favoriteStoreAdd({ entityId }),
    (entityId: Id) => favoriteStoreDelete({ entityIds: [entityId] }),
  ],
  review: [
    (id: Id) => commentLike({ commentId: String(id) }),
    (id: Id) => commentLikeDelete({ commentId: String(id) }),
  ],
  post: [(postId: Id) => likeAdd({ postId }), (postId: Id) => likeDelete({ postId })],
  postFavorite: [
    (postId: Id) => postDetailApi.postCollectionAdd({ postId }),
    (postId: Id) => postDetailApi.postCollectionDelete({ postId }),
  ],
  postComment: [
    (id: Id) => postDetailApi.postCommentLikeAdd({ id }),
    (id: Id) => postDetailApi.postCommentLikeDelete({ id }),
  ],
  member: [
    (followUserId: Id) => commonFollowAdd({ followUserId }),
    (followUserId: Id) => commonFollowDelete({ followUserId }),
  ],
  /** Reminder of a live room that is announced on a product's page. */
  live: [(liveId: Id) => subscribleLiveAdd({ liveId }), (liveId: Id) => subscribleLiveDelete({ liveId })],
  /** Reminder of a live room in the list of announced rooms. */
  livePreview: [
    (refId: Id) => subScribeAdd({ refId, subscribe: true }),
    (refId: Id) => subScribeAdd({ refId, subscribe: false }),
  ],
} as const

export interface ToggleState {
  id?: Id | null
  /** Whether the like, favourite, follow or reminder is on, according to the server. */
  isOn?: boolean | number | string | null
  /** Number of members who have done the same, including this member. */
  count?: number | string | null
  /**
   * Time in ms at which `isOn` and `count` were requested. If the member has made a change since then, the change is
   * shown instead.
   */
  requestedAt: number | undefined
}

/** Latest changes of likes, favourites, follows and reminders, by login, key in `requests` and id. */
const latestChanges = reactive(new Map<string, { isOn: boolean; savedAt: number; response?: unknown }>())

/**
 * Returns the state of a like, a favourite, a follow or a reminder, with a function that changes it. A change is shown
 * at once, on all open pages, and is undone if the request fails.
 */
export function useToggle<Kind extends keyof typeof requests>(kind: Kind, getState: () => ToggleState) {
  const needLogin = useLoginGate({ isKept: true })
  const latestChangeKey = () => [minCache.get('ut'), kind, getState().id].join('|')
  const wasOnWhenLoaded = computed(() => !!Number(getState().isOn ?? 0))
  const change = computed(() => {
    const latest = latestChanges.get(latestChangeKey())
    return latest && latest.savedAt >= (getState().requestedAt ?? 0) ? latest : undefined
  })
  const isOn = computed((): boolean => change.value?.isOn ?? wasOnWhenLoaded.value)

  return reactive({
    isOn,
    count: computed(() => {
      const { count } = getState()
      const others = Number(count ?? 0) - Number(wasOnWhenLoaded.value)
      return Number.isNaN(others) ? count! : Math.max(0, others + Number(isOn.value))
    }),
    /** Server's response to the member's latest change, or `undefined` if `isOn` has been loaded since then. */
    response: computed(() => change.value?.response),
    /**
     * Returns the new state and the server's response, or `undefined` if nothing has changed. If called again during
     * the request, the first call also sends the newer state.
     */
    async toggle() {
      if (needLogin()) return
      const id = getState().id!
      const ownKey = latestChangeKey()
      let saved = latestChanges.get(ownKey)
      latestChanges.set(ownKey, { isOn: !isOn.value, savedAt: Infinity })
      if (saved?.savedAt === Infinity) return
      try {
        for (;;) {
          const newState = latestChanges.get(ownKey)!.isOn
          const { data } = await requests[kind][newState ? 0 : 1](id)
          saved = { isOn: newState, savedAt: Date.now(), response: data }
          if (latestChanges.get(ownKey)!.isOn !== newState) continue // the member has switched it again meanwhile
          latestChanges.set(ownKey, saved)
          return {
            id,
            isOn: newState,
            data: data as Awaited<ReturnType<(typeof requests)[Kind][0]>>['data'] | undefined,
          }
        }
      } catch (error) {
        if (saved) latestChanges.set(ownKey, saved)
        else latestChanges.delete(ownKey)
        showTapError(error)
      }
    },
  })
}
