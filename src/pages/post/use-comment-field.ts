import { computed, reactive } from 'vue'
import type { PostInfo } from '@/api/post'
import { postDetailApi, type PostComment } from '@/api/post-detail'
import type { Id } from '@/api/types'
import { useAction } from '@/hooks'
import { showToast } from '@/kit/feedback'
import { awaitsNewLogin } from '@/router/expired-login'
import { loadOwnId } from '@/shop/people/own-id'
import { useAppStore } from '@/store/modules/app'
import { useLoginStore } from '@/store/modules/login'

/**
 * Texts that were typed but not sent, by the id of their post and comment. They are kept for their writer, even after
 * the login has expired.
 */
const drafts = reactive(new Map<string, { text: string; writer?: Id }>())

interface Subject {
  post: PostInfo
  /** Comment to which the text replies, if it is a reply. */
  comment?: PostComment
}

/**
 * Text field for a comment on a post, or for a reply. `onSent` is called when the server has accepted the text. Its
 * parameter `added` is missing if the text has to be approved first.
 */
export function useCommentField(subject: () => Subject, onSent: (added?: PostComment) => unknown) {
  const login = useLoginStore()
  const draftKey = () => [subject().post.id, subject().comment?.id].join('|')
  const text = computed({
    get() {
      const draft = drafts.get(draftKey())
      const belongsToOther = draft?.writer && draft.writer !== login.userInfo.id && !awaitsNewLogin()
      return belongsToOther ? '' : (draft?.text ?? '')
    },
    set: (typed) => drafts.set(draftKey(), { text: typed, writer: login.userInfo.id }),
  })

  const { run: send, isBusy } = useAction(async () => {
    const sentText = text.value
    const content = sentText.trim()
    if (!content) return
    const sentKey = draftKey()
    const { post, comment } = subject()
    const threadIds = comment && { parentCommentId: comment.parentCommentId ?? comment.id, replyCommentId: comment.id }
    const { data } = await postDetailApi.postCommentAdd({ postId: post.id, content, ...threadIds }, loadOwnId)
    const draft = drafts.get(sentKey)
    if (draft?.text.startsWith(sentText)) draft.text = draft.text.slice(sentText.length) // keeps what was typed meanwhile
    const added = data && Object.keys(data).length ? data : undefined
    onSent(added)
    if (!added) return showToast({ title: '检查到您的发布内容存在敏感词汇，已提交至后台运营人员审核' })
    if ((added.point ?? 0) > 0) showToast({ title: `评论成功，获得${added.point}积分奖励` })
    void useAppStore().userBehaviorTrack({ visit_user_id: post.createUserid, post_id: post.id, ev: 'post_comment' })
  })
  return reactive({ text, send, isBusy })
}
