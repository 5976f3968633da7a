import { memberById } from '../member/members'
import { minute, now } from '../tools/clock'
import { luck, luckyNumber, luckyOf } from '../tools/luck'
import { nextId, table } from '../tools/table'
import { commentTexts, replyTexts } from './post-texts'
import { communityMembers, posts, type Post } from './posts'

/** Comment on a post, or a reply to such a comment. */
export interface PostRemark {
  id: number
  postId: number
  memberId: number
  content: string
  createdAt: number
  /** Id of the comment below which a reply is shown. Comments on the post itself have none. */
  topId?: number
  /** Id of the reply that this reply answers. Missing if it answers the comment itself. */
  answeredId?: number
  /** Nickname of the author of the answered reply. Stored here, since that reply may be deleted. */
  answeredName?: string
  /** Whether the staff has yet to check the text. Until then, the comment isn't shown, not even to its author. */
  isHeld?: boolean
  likes: number
}

function seededOf(post: Post, firstId: number): PostRemark[] {
  const found: PostRemark[] = []
  const count = Math.floor(luck('post-comments', post.id) ** 2 * 16)
  for (let index = 0; index < count; index++) {
    const key = [post.id, index]
    const tops = found.filter(({ topId }) => !topId)
    const isReply = tops.length > 0 && luck('is-reply', ...key) < 0.4
    const top = isReply ? luckyOf(tops, 'reply-to', ...key) : undefined
    const others = found.filter(({ topId }) => top && topId === top.id)
    const answered = others.length && luck('deeper', ...key) < 0.4 ? luckyOf(others, 'deep', ...key) : undefined
    const writer =
      isReply && luck('by-author', ...key) < 0.5 ? post.memberId : luckyOf(communityMembers(), 'writer', ...key).id
    found.push({
      id: firstId + index,
      postId: post.id,
      memberId: writer,
      content: luckyOf(isReply ? replyTexts : commentTexts, 'comment', ...key),
      createdAt: Math.min(post.createdAt + (index + 1) * luckyNumber(5, 90, 'after', ...key) * minute, now() - minute),
      topId: top?.id,
      answeredId: answered?.id,
      answeredName: answered && memberById(answered.memberId)?.nickname,
      likes: luckyNumber(0, 12, 'comment-likes', ...key),
    })
  }
  return found
}

export const postRemarks = table<PostRemark>('post-comments', () =>
  posts.flatMap((post, index) => seededOf(post, 100_000 + 100 * index)),
)

export const remarkLikes = table<{ remarkId: number; memberId: number }>('post-comment-likes', () => [])

/** Returns the comments on a post and their replies, without those that the staff has yet to check. */
export const remarksOf = (postId: number) => postRemarks.filter((remark) => remark.postId === postId && !remark.isHeld)

export function addRemark(remark: Omit<PostRemark, 'id' | 'createdAt' | 'likes'>) {
  const added = { ...remark, id: nextId(postRemarks), createdAt: now(), likes: 0 }
  postRemarks.push(added)
  return added
}
