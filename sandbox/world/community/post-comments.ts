import { productAndSkuById } from '../goods/goods'
import { memberById } from '../member/members'
import { day, minute, now } from '../tools/clock'
import { seededRandom, seededInteger } from '../tools/seeded-random'
import { nextId, table } from '../tools/table'
import { conversationsByTheme, generalConversations } from './comment-texts'
import { themeOf } from './post-texts'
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
  /** Nickname of the author of the reply `answeredId`. Stored here, since that reply may be deleted. */
  answeredName?: string
  /** Whether the staff has yet to check the text. An unchecked comment isn't shown, not even to its author. */
  isHeld?: boolean
  likes: number
}

/** Returns the conversations below a demo post. Those about its product come first. */
function demoConversationsOn({ id, productId }: Post) {
  const { product } = productAndSkuById(productId) ?? {}
  const start = seededInteger(0, generalConversations.length - 1, 'conversations', id)
  return [
    ...(product ? conversationsByTheme[themeOf(product)] : []),
    ...generalConversations.slice(start),
    ...generalConversations.slice(0, start),
  ].slice(0, 11 * seededRandom('post-comments', id) ** 2)
}

function demoCommentsOn(post: Post, firstId: number): SavedPostComment[] {
  const others = demoCommunityMembers().filter(({ id }) => id !== post.memberId)
  const busyTime = Math.min(now() - post.createdAt, 5 * day)
  return demoConversationsOn(post).flatMap((texts, index) => {
    const id = firstId + 4 * index
    const [commenter, another] = [0, 1].map((turn) => others[(post.id + 2 * index + turn) % others.length].id)
    let createdAt = post.createdAt + busyTime * seededRandom('commented', id)
    return texts.map((content, line) => {
      if (line) createdAt += Math.min(seededInteger(2, 300, 'replied', id, line) * minute, (now() - createdAt) / 2)
      return {
        id: id + line,
        postId: post.id,
        memberId: [commenter, post.memberId, commenter, another][line],
        content,
        createdAt,
        topId: line ? id : undefined,
        answeredId: line > 1 ? id + 1 : undefined,
        answeredName: line > 1 ? memberById(post.memberId)?.nickname : undefined,
        likes: seededInteger(0, 12, 'comment-likes', id, line),
      }
    })
  })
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
