import { memberById } from '../member/members'
import { minute, now } from '../tools/clock'
import { seededRandom, seededInteger, seededPick } from '../tools/seeded-random'
import { nextId, table } from '../tools/table'
import { commentTexts, replyTexts } from './post-texts'
import { demoCommunityMembers, posts, type Post } from './posts'

/** Comment on a post, or a reply to such a comment. */
export interface SavedPostComment {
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
  /** Whether the staff has yet to check the text. An unchecked comment isn't shown, not even to its author. */
  isHeld?: boolean
  likes: number
}

function demoCommentsOn(post: Post, firstId: number): SavedPostComment[] {
  const found: SavedPostComment[] = []
  const count = Math.floor(seededRandom('post-comments', post.id) ** 2 * 16)
  for (let index = 0; index < count; index++) {
    const key = [post.id, index]
    const tops = found.filter(({ topId }) => !topId)
    const isReply = tops.length > 0 && seededRandom('is-reply', ...key) < 0.4
    const top = isReply ? seededPick(tops, 'reply-to', ...key) : undefined
    const others = found.filter(({ topId }) => top && topId === top.id)
    const answered =
      others.length && seededRandom('deeper', ...key) < 0.4 ? seededPick(others, 'deep', ...key) : undefined
    const writer =
      isReply && seededRandom('by-author', ...key) < 0.5
        ? post.memberId
        : seededPick(demoCommunityMembers(), 'writer', ...key).id
    found.push({
      id: firstId + index,
      postId: post.id,
      memberId: writer,
      content: seededPick(isReply ? replyTexts : commentTexts, 'comment', ...key),
      createdAt: Math.min(
        post.createdAt + (index + 1) * seededInteger(5, 90, 'after', ...key) * minute,
        now() - minute,
      ),
      topId: top?.id,
      answeredId: answered?.id,
      answeredName: answered && memberById(answered.memberId)?.nickname,
      likes: seededInteger(0, 12, 'comment-likes', ...key),
    })
  }
  return found
}

export const postComments = table<SavedPostComment>('post-comments', () =>
  posts.flatMap((post, index) => demoCommentsOn(post, 100_000 + 100 * index)),
)

export const postCommentLikes = table<{ remarkId: number; memberId: number }>('post-comment-likes', () => [])

/** Returns the comments on a post and their replies, without those that the staff has yet to check. */
export const publicCommentsOn = (postId: number) =>
  postComments.filter((remark) => remark.postId === postId && !remark.isHeld)

export function addPostComment(remark: Omit<SavedPostComment, 'id' | 'createdAt' | 'likes'>) {
  const added = { ...remark, id: nextId(postComments), createdAt: now(), likes: 0 }
  postComments.push(added)
  return added
}
