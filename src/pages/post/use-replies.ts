import { reactive, shallowReactive } from 'vue'
import { postDetailApi, type PostComment } from '@/api/post-detail'
import type { Id } from '@/api/types'
import { tellFailedTap } from '@/utils/failed-tap'
import { noteFailure } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import type { ShownComment } from './thread'

export type Replies = ReturnType<typeof createReplies>

/** What stands below a comment and what is unfolded there, kept while the comment itself is out of sight. */
function createReplies(parentCommentId: Id, changed: () => void) {
  const begin = newestOnly()
  /** The comment as it was when its replies were asked for. */
  let known: ShownComment | undefined
  let isMissing = false

  /** `first` is known already. */
  async function load(first: PostComment[] = [], askedAt = Date.now(), heed = noteReplies) {
    const isNewest = begin()
    try {
      const filterFirst = first.length ? 1 : 0
      const { data } = await postDetailApi.postCommentSub({ page: 1, limit: 9999, parentCommentId, filterFirst })
      if (!isNewest()) return
      Object.assign(replies, { rows: [...first, ...(data ?? [])], askedAt })
      isMissing = false
    } catch (error) {
      isMissing = true
      heed(error)
    }
  }

  const replies = shallowReactive({
    rows: [] as PostComment[],
    askedAt: undefined as number | undefined,
    isOpen: false,
    /** By id, of the comment and its replies: whether all of a long text is shown. */
    openTexts: reactive<Record<Id, boolean>>({}),
    /** Asks for what has come since, and for what got lost. */
    follow(comment: ShownComment) {
      if (comment === known) return void (isMissing && load())
      known = comment
      const { subList, askedAt } = comment
      if (!subList?.length || !replies.rows.length) Object.assign(replies, { rows: subList ?? [], askedAt })
      if (subList?.length) void load(subList, askedAt)
    },
    fold() {
      replies.isOpen = !replies.isOpen
      void load([], undefined, replies.isOpen ? tellFailedTap : undefined)
    },
    /** After a change; the server then tells the rest. */
    show(rows: PostComment[], isOpen = replies.isOpen) {
      Object.assign(replies, { rows, isOpen })
      void load()
      changed()
    },
  })
  return replies
}
const noteReplies = (error: unknown) => noteFailure('replies', error)

/** The replies to each comment of a page. `changed`: the shopper has added or deleted one. */
export function useReplies(changed: () => void) {
  const all = new Map<string, Replies>()
  return function repliesTo({ id }: ShownComment) {
    const key = String(id)
    if (!all.has(key)) all.set(key, createReplies(id, changed))
    return all.get(key)!
  }
}
