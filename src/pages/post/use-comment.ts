import { computed, reactive } from 'vue'
import type { PostInfo } from '@/api/post'
import { postDetailApi, type PostComment } from '@/api/post-detail'
import type { Id } from '@/api/types'
import { useAction } from '@/hooks'
import { PhoneError } from '@/kit/failure'
import { showToast } from '@/kit/feedback'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore } from '@/store/modules/login'
import type { ServerReply } from '@/utils/request/min-request'

/** What was typed and not sent, by post and comment: it waits for its writer, also behind a login that has ended. */
const drafts = reactive(new Map<string, { text: string; writer?: Id }>())

interface Subject {
  post: PostInfo
  /** What a reply answers. */
  comment?: PostComment
}

interface Outcome {
  /** The server has it. One that is held for review doesn't come with the answer. */
  sent: (added?: PostComment) => unknown
  /** No answer has come: what is listed may have changed. */
  lost: () => unknown
}

/** Whether the server has taken what got no answer: sent again, it would be there twice. */
async function hasArrived(postId: Id, content: string, parentCommentId?: Id) {
  const { data } = parentCommentId
    ? await postDetailApi.postCommentSub({ page: 1, limit: 9999, parentCommentId, filterFirst: 0 })
    : await postDetailApi.postComment({ page: 1, limit: 10, postId })
  const { id } = useLoginStore().userInfo
  return !!data?.some((row) => row.content === content && String(row.userId) === String(id))
}

/** A comment on a post, or a reply. */
export function useComment(subject: () => Subject, { sent, lost }: Outcome) {
  const login = useLoginStore()
  const key = () => [subject().post.id, subject().comment?.id].join('|')
  const text = computed({
    get() {
      const draft = drafts.get(key())
      const isOthers = draft?.writer && login.userInfo.id && draft.writer !== login.userInfo.id
      return isOthers ? '' : (draft?.text ?? '')
    },
    set: (typed) => drafts.set(key(), { text: typed, writer: login.userInfo.id }),
  })

  const { run: send } = useAction(async () => {
    const content = text.value.trim()
    if (!content) return
    const mine = key()
    const { post, comment } = subject()
    const place = comment && { parentCommentId: comment.parentCommentId || comment.id, replyCommentId: comment.id }
    try {
      const { data } = await postDetailApi.postCommentAdd({ postId: post.id, content, ...place })
      drafts.delete(mine)
      sent(data ?? undefined)
      if (!data) return showToast({ title: '检查到您的发布内容存在敏感词汇，已提交至后台运营人员审核' })
      if (Number(data.point) > 0) showToast({ title: `评论成功，获得${data.point}积分奖励` })
      void useAppStore().userBehaviorTrack({ visit_user_id: post.createUserid, post_id: post.id, ev: 'post_comment' })
    } catch (error) {
      if (error instanceof PhoneError) {
        lost()
        if (await hasArrived(post.id, content, place?.parentCommentId).catch(() => false)) {
          drafts.delete(mine)
          sent()
          return showToast({ title: '评论成功' })
        }
      }
      // The request client leaves it to the page to tell this one.
      const { code, message } = error as ServerReply
      if (code !== '599') throw error
      showToast({ title: message! })
    }
  })
  return reactive({ text, send })
}
