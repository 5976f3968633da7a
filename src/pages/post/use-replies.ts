import { reactive, shallowReactive } from 'vue'
import { postDetailApi, type PostComment } from '@/api/post-detail'
import type { Id } from '@/api/types'
import { showTapError } from '@/utils/failed-tap'
import { logUnlessRefused } from '@/utils/failures'
import { newestOnly } from '@/utils/newest-only'
import type { ShownComment } from './thread'

export type Replies = ReturnType<typeof createReplies>

/**
 * Replies to a comment, and whether they and their long texts are unfolded. They are kept while the comment is scrolled
 * out of sight.
 */
function createReplies(parentCommentId: Id, onChange: () => void) {
  const beginRequest = newestOnly()
  /** Comment for which the replies were loaded last. Each reload of the comments creates a new object. */
  let currentComment: ShownComment | undefined
  let hasFailed = false

  /**
   * Loads the replies. If the server has sent the first reply together with the comment, `first` contains this reply,
   * and the request leaves it out.
   */
  async function loadReplies(first: PostComment[] = [], requestedAt = Date.now(), handleError = logRepliesError) {
    const isNewest = beginRequest()
    try {
      const filterFirst = first.length ? 1 : 0
      const { data } = await postDetailApi.postCommentSub({ page: 1, limit: 9999, parentCommentId, filterFirst })
      if (!isNewest()) return
      Object.assign(replies, { rows: [...first, ...(data ?? [])], requestedAt })
      hasFailed = false
    } catch (error) {
      hasFailed = true
      handleError(error)
    }
  }

  const replies = shallowReactive({
    rows: [] as PostComment[],
    requestedAt: undefined as number | undefined,
    isOpen: false,
    /** Whether a long text is shown in full, by the id of its comment or reply. */
    openTexts: reactive<Record<Id, boolean>>({}),
    /** Takes over the first reply from a comment that was loaded or reloaded, and loads the other replies. */
    loadFor(comment: ShownComment) {
      if (comment === currentComment) return void (hasFailed && loadReplies())
      currentComment = comment
      const { subList, requestedAt } = comment
      if (!subList?.length || !replies.rows.length) Object.assign(replies, { rows: subList ?? [], requestedAt })
      if (subList?.length) void loadReplies(subList, requestedAt)
    },
    toggleFold() {
      replies.isOpen = !replies.isOpen
      void loadReplies([], undefined, replies.isOpen ? showTapError : undefined)
    },
    /** Shows the replies that the shopper has just changed, and then reloads them from the server. */
    showAndReload(rows: PostComment[], isOpen = replies.isOpen) {
      Object.assign(replies, { rows, isOpen })
      void loadReplies()
      onChange()
    },
  })
  return replies
}
const logRepliesError = (error: unknown) => logUnlessRefused('replies', error)

/**
 * Returns a function that finds the replies to a comment. `onChange` is called when the shopper has added or deleted a
 * reply.
 */
export function useReplies(onChange: () => void) {
  const repliesById = new Map<string, Replies>()
  return function repliesTo({ id }: ShownComment) {
    const key = String(id)
    if (!repliesById.has(key)) repliesById.set(key, createReplies(id, onChange))
    return repliesById.get(key)!
  }
}
