import { computed, reactive } from 'vue'
import { commentLike, commentLikeDelete } from '@/api/comment'
import { commonFollowAdd, commonFollowDelete } from '@/api/common'
import { favoriteProductAdd, favoriteProductDelete, favoriteStoreAdd, favoriteStoreDelete } from '@/api/favorite'
import { likeAdd, likeDelete } from '@/api/post'
import { subScribeAdd, subscribleLiveAdd, subscribleLiveDelete } from '@/api/live'
import { postDetailApi } from '@/api/post-detail'
import type { Id } from '@/api/types'
import { useLoginGate } from '@/hooks'
import { tellFailedTap } from '@/utils/failed-tap'
import { minCache } from '@/utils/min-cache'

/** What a member can like, keep or follow, each with its two calls. */
const calls = {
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
  /** To be told when it begins: what a store announces beside its products, and a preview of the square. */
  live: [(liveId: Id) => subscribleLiveAdd({ liveId }), (liveId: Id) => subscribleLiveDelete({ liveId })],
  livePreview: [
    (refId: Id) => subScribeAdd({ refId, subscribe: true }),
    (refId: Id) => subScribeAdd({ refId, subscribe: false }),
  ],
} as const

export interface Toggled {
  id?: Id | null
  /** What the server said of it, and how many others there are with the member. */
  isOn?: boolean | number | string | null
  count?: number | string | null
  /** When it was asked: it may be older than what the member has changed since. */
  askedAt: number | undefined
}

/** What members have changed, by login, kind and id. */
const changes = reactive(new Map<string, { isOn: boolean; savedAt: number; answer?: unknown }>())

/**
 * A like, a favourite or a follow. It shows at once and is taken back when the server refuses; all open pages that show
 * the same thing follow. A guest logs in first and comes back.
 */
export function useToggle<Kind extends keyof typeof calls>(kind: Kind, read: () => Toggled) {
  const needLogin = useLoginGate({ isKept: true })
  const key = () => [minCache.get('ut'), kind, read().id].join('|')
  const wasOn = computed(() => !!Number(read().isOn ?? 0))
  const change = computed(() => {
    const last = changes.get(key())
    return last && last.savedAt >= (read().askedAt ?? 0) ? last : undefined
  })
  const isOn = computed((): boolean => change.value?.isOn ?? wasOn.value)

  return reactive({
    isOn,
    count: computed(() => {
      const { count } = read()
      const others = Number(count ?? 0) - Number(wasOn.value)
      return Number.isNaN(others) ? count! : Math.max(0, others + Number(isOn.value))
    }),
    /** What the server has said to a change that is newer than what was read. */
    answer: computed(() => change.value?.answer),
    /** Answers with what holds now and what the server said to it, or nothing when nothing was changed. */
    async toggle() {
      if (needLogin()) return
      const id = read().id!
      const mine = key()
      const before = changes.get(mine)
      if (before?.savedAt === Infinity) return // on its way
      const wanted = !isOn.value
      changes.set(mine, { isOn: wanted, savedAt: Infinity })
      try {
        const { data } = await calls[kind][wanted ? 0 : 1](id)
        changes.set(mine, { isOn: wanted, savedAt: Date.now(), answer: data })
        return { id, isOn: wanted, data: data as Awaited<ReturnType<(typeof calls)[Kind][0]>>['data'] | undefined }
      } catch (error) {
        if (before) changes.set(mine, before)
        else changes.delete(mine)
        tellFailedTap(error)
      }
    },
  })
}
