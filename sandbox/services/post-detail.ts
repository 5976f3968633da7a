/*
 * Serves the page of a post: its details, likes, favourites and comments. Requests that read,
 * like, save or comment on a post find it through `visiblePost`, so a post hidden from the member
 * is refused like a missing one. Likes and favourites are rows in the world's lists, and the
 * totals are counted from these rows whenever a response is made. Comments have two levels: top
 * comments, and replies that hold the id of their top comment, even if they answer another reply.
 */
import { postStatuses } from '@/api/codes/community'
import type { PostComment } from '@/api/post-detail'
import { needsLogin, defineAlternatives, pageResponse, refuse, defineServices, type MemberCall } from '../service'
import {
  addPostComment,
  dropRows,
  memberById,
  containsBannedWord,
  postFavorites,
  postLikes,
  postComments,
  posts,
  postsVisibleTo,
  postCommentLikes,
  publicCommentsOn,
  rewardOnce,
  type Member,
  type SavedPostComment,
} from '../world'
import { agoText, ownPost, postRow } from './post'

/**
 * A hidden post and a missing one get the same refusal. An id that isn't a number becomes `NaN`,
 * which equals no id, and is refused too.
 */
function visiblePost(id: unknown, member?: Member) {
  const post = postsVisibleTo(member?.id).find((post) => post.id === Number(id))
  if (!post) throw refuse('帖子不存在或已删除')
  return post
}

/**
 * `isSelf` tells whether the writer of the comment is the author of the post, not whether the
 * viewer wrote it. The like count adds the rows to the comment's own number: 12 with 2 rows gives
 * 14. The writer's row must still exist, even for a closed account.
 */
function commentRow(comment: SavedPostComment, viewer?: Member): PostComment {
  const { id, postId, memberId, content, createdAt, topId, answeredId, answeredName } = comment
  const writer = memberById(memberId)!
  const likes = postCommentLikes.filter(({ remarkId }) => remarkId === id)
  return {
    id,
    content,
    userId: writer.mobile ? memberId : 0, // 0 for a closed account, which has no page
    nickname: writer.nickname,
    headPicUrl: writer.headPicUrl,
    timeStr: agoText(createdAt),
    isSelf: posts.some((post) => post.id === postId && post.memberId === memberId),
    likeCount: comment.likes + likes.length,
    likeStatus: likes.some((like) => like.memberId === viewer?.id),
    parentCommentId: topId ?? 0,
    replyCommentId: answeredId ?? '',
    replyNickname: answeredName,
  }
}

const repliesTo = (top: SavedPostComment) => publicCommentsOn(top.postId).filter(({ topId }) => topId === top.id)

/**
 * A held comment counts as missing, even for its writer, so it can't be liked, answered or deleted
 * through these services.
 */
function existingComment(id: unknown) {
  const found = postComments.find((comment) => comment.id === Number(id))
  if (!found || found.isHeld) throw refuse('评论不存在或已删除')
  return found
}

/** Adds a like or favourite, unless the member has already given it. */
function addLikeOrFavorite<Row extends object>(rows: Row[], row: Row) {
  // Compares all fields of the new row, so the pair of post and member, or of comment and member,
  // acts as the key.
  const isSame = (other: Row) => Object.entries(row).every(([name, value]) => other[name as keyof Row] === value)
  if (!rows.some(isSame)) rows.push(row)
}
function removeLikeOrFavorite<Row extends object>(rows: Row[], row: Row) {
  dropRows(rows, (other) => Object.entries(row).every(([name, value]) => other[name as keyof Row] === value))
}

/**
 * Finds the post first, so a like for a post that the member can't see is refused before a row is
 * added.
 */
const requestedPostLikeOrFavorite = ({ body, member }: MemberCall) => ({
  postId: visiblePost(body.postId, member).id,
  memberId: member.id,
})
const requestedCommentLike = ({ body, member }: MemberCall) => ({
  remarkId: existingComment(body.id).id,
  memberId: member.id,
})

export const alternatives = defineAlternatives({
  // A real service may send a `total` of 0 whatever the number of comments. It may also send the comments with the most
  // likes first.
  'GET /api/frontapi/postdetail/post/comment/list'(response) {
    response.total = 0
    // Sorts only the comments of this page. Those with equal likes stay in their order, newest
    // first.
    response.data.sort((one: PostComment, other: PostComment) => other.likeCount! - one.likeCount!)
  },
  'POST /api/frontapi/postdetail/post/comment/add': (response) =>
    response.data && { ...response, data: { point: response.data.point } },
})

export default defineServices({
  'GET /api/frontapi/postdetail/post/info/get': (call) => postRow(visiblePost(call.query.id, call.member), call),
  'POST /api/frontapi/postdetail/post/info/delete': needsLogin(({ body, member }) => {
    // Refuses posts of others before anything is dropped.
    const { id } = ownPost(body.id, member)
    // These rows belong to the post only through `postId`, so they have to be dropped along with
    // it.
    for (const rows of [postLikes, postFavorites, postComments])
      dropRows(rows as { postId: number }[], (row) => row.postId === id)
    dropRows(posts, (post) => post.id === id)
  }),

  'POST /api/frontapi/postdetail/post/like/add': needsLogin((call) => {
    const like = requestedPostLikeOrFavorite(call)
    addLikeOrFavorite(postLikes, like)
    // The key contains the post, so a member earns the 2 points once for each post, even after
    // taking the like back and giving it again.
    return rewardOnce(like.memberId, `like ${like.postId}`, 2, '点赞帖子')
  }),
  'POST /api/frontapi/postdetail/post/like/delete': needsLogin((call) =>
    removeLikeOrFavorite(postLikes, requestedPostLikeOrFavorite(call)),
  ),
  'POST /api/frontapi/postdetail/post/collection/add': needsLogin((call) =>
    addLikeOrFavorite(postFavorites, requestedPostLikeOrFavorite(call)),
  ),
  'POST /api/frontapi/postdetail/post/collection/delete': needsLogin((call) =>
    removeLikeOrFavorite(postFavorites, requestedPostLikeOrFavorite(call)),
  ),

  'GET /api/frontapi/postdetail/post/comment/list': ({ query, member }) => {
    const post = visiblePost(query.postId, member)
    const tops = publicCommentsOn(post.id).filter(({ topId }) => !topId)
    // For comments of the same millisecond, the higher id comes first, which keeps the order the
    // same from page to page.
    const latestFirst = tops.toSorted((a, b) => b.createdAt - a.createdAt || b.id - a.id)
    return pageResponse(latestFirst, query, (top) => ({
      ...commentRow(top, member),
      subList: repliesTo(top)
        .slice(0, 1)
        .map((reply) => commentRow(reply, member)),
    }))
  },
  'GET /api/frontapi/postdetail/post/comment/sub/list': ({ query, member }) => {
    const replies = repliesTo(existingComment(query.parentCommentId))
    // An app that already shows the first reply sends 1 here, and the pages then start at the
    // second reply. Without a number, nothing is skipped.
    return pageResponse(replies.slice(Number(query.filterFirst) || 0), query, (reply) => commentRow(reply, member))
  },

  'POST /api/frontapi/postdetail/post/comment/add': needsLogin(({ body, member }) => {
    const content = String(body.content ?? '').trim()
    if (!content) throw refuse('评论内容不能为空', '599')
    if (content.length > 500) throw refuse('评论内容不能超过500字', '599')
    const post = visiblePost(body.postId, member)
    // Authors can see their own posts before approval, so `visiblePost` alone would let them
    // comment too early.
    if (post.auditStatus !== postStatuses.approved) throw refuse('帖子审核通过后才能评论', '599')
    const top = body.parentCommentId ? existingComment(body.parentCommentId) : undefined
    // Without `replyCommentId`, the reply answers the top comment.
    const answered = body.replyCommentId ? existingComment(body.replyCommentId) : top
    // Both comments must belong to this post, or else a reply could hang under a comment of
    // another post.
    if ([top, answered].some((comment) => comment && comment.postId !== post.id)) throw refuse('评论不存在或已删除')
    // With parent 7 and answered comment 7, the reply stores no answered comment. With parent 7
    // and answered comment 9, it stores 9 and the nickname of its writer.
    const isDeeper = answered && answered.id !== top?.id
    const added = addPostComment({
      postId: post.id,
      memberId: member.id,
      content,
      topId: top?.id,
      answeredId: isDeeper ? answered.id : undefined,
      answeredName: isDeeper ? memberById(answered.memberId)?.nickname : undefined,
      isHeld: containsBannedWord(content) || undefined,
    })
    // The comment is saved at this point, but it earns no points while it waits for the staff.
    if (added.isHeld) return null
    // The key names the post, not the comment, so a second comment on the same post earns 0.
    return { ...commentRow(added, member), point: rewardOnce(member.id, `comment ${post.id}`, 5, '评论帖子') }
  }),
  /**
   * Deletes a comment with its replies, for its writer or for the author of the post. If the comment is itself a reply,
   * the other replies remain.
   */
  'POST /api/frontapi/postdetail/post/comment/delete': needsLogin(({ body, member }) => {
    const comment = existingComment(body.id)
    const isAuthor = posts.some(({ id, memberId }) => id === comment.postId && memberId === member.id)
    if (comment.memberId !== member.id && !isAuthor) throw refuse('只能删除自己的评论')
    // Other replies may have answered the deleted one. They keep the id and nickname that they
    // stored when they were added.
    dropRows(postComments, ({ id, topId }) => id === comment.id || topId === comment.id)
  }),
  'POST /api/frontapi/postdetail/post/comment/like/add': needsLogin((call) =>
    addLikeOrFavorite(postCommentLikes, requestedCommentLike(call)),
  ),
  'POST /api/frontapi/postdetail/post/comment/like/delete': needsLogin((call) =>
    removeLikeOrFavorite(postCommentLikes, requestedCommentLike(call)),
  ),
})
