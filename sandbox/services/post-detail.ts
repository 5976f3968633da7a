import { postStatuses } from '@/api/codes/community'
import type { PostComment } from '@/api/post-detail'
import { needsLogin, defineAlternatives, paged, refuse, services, type MemberCall } from '../service'
import {
  addRemark,
  dropRows,
  memberById,
  needsCheck,
  postFavorites,
  postLikes,
  postRemarks,
  posts,
  postsSeenBy,
  remarkLikes,
  remarksOf,
  rewardOnce,
  type Member,
  type PostRemark,
} from '../world'
import { agoText, ownPost, postRow } from './post'

function seenPost(id: unknown, member?: Member) {
  const post = postsSeenBy(member?.id).find((post) => post.id === Number(id))
  if (!post) throw refuse('帖子不存在或已删除')
  return post
}

function remarkRow(remark: PostRemark, viewer?: Member): PostComment {
  const { id, postId, memberId, content, createdAt, topId, answeredId, answeredName } = remark
  const writer = memberById(memberId)!
  const likes = remarkLikes.filter(({ remarkId }) => remarkId === id)
  return {
    id,
    content,
    userId: writer.mobile ? memberId : 0, // 0: a closed account, which has no page
    nickname: writer.nickname,
    headPicUrl: writer.headPicUrl,
    timeStr: agoText(createdAt),
    isSelf: posts.some((post) => post.id === postId && post.memberId === memberId),
    likeCount: remark.likes + likes.length,
    likeStatus: likes.some((like) => like.memberId === viewer?.id),
    parentCommentId: topId ?? 0,
    replyCommentId: answeredId ?? '',
    replyNickname: answeredName,
  }
}

const repliesOf = (top: PostRemark) => remarksOf(top.postId).filter(({ topId }) => topId === top.id)

function remarkOf(id: unknown) {
  const found = postRemarks.find((remark) => remark.id === Number(id))
  if (!found || found.isHeld) throw refuse('评论不存在或已删除')
  return found
}

/** Adds a like or a favourite. If the member has already given it, nothing changes. */
function mark<Row extends object>(rows: Row[], row: Row) {
  const isSame = (other: Row) => Object.entries(row).every(([name, value]) => other[name as keyof Row] === value)
  if (!rows.some(isSame)) rows.push(row)
}
function unmark<Row extends object>(rows: Row[], row: Row) {
  dropRows(rows, (other) => Object.entries(row).every(([name, value]) => other[name as keyof Row] === value))
}

const markOf = ({ body, member }: MemberCall) => ({ postId: seenPost(body.postId, member).id, memberId: member.id })
const remarkMarkOf = ({ body, member }: MemberCall) => ({ remarkId: remarkOf(body.id).id, memberId: member.id })

export const alternatives = defineAlternatives({
  // The service may not count the comments and send a `total` of 0. The comments with the most likes may come first.
  'GET /api/frontapi/postdetail/post/comment/list'(response) {
    response.total = 0
    response.data.sort((one: PostComment, other: PostComment) => other.likeCount! - one.likeCount!)
  },
  'POST /api/frontapi/postdetail/post/comment/add': (response) =>
    response.data && { ...response, data: { point: response.data.point } },
})

export default services({
  'GET /api/frontapi/postdetail/post/info/get': (call) => postRow(seenPost(call.query.id, call.member), call),
  'POST /api/frontapi/postdetail/post/info/delete': needsLogin(({ body, member }) => {
    const { id } = ownPost(body.id, member)
    for (const rows of [postLikes, postFavorites, postRemarks])
      dropRows(rows as { postId: number }[], (row) => row.postId === id)
    dropRows(posts, (post) => post.id === id)
  }),

  'POST /api/frontapi/postdetail/post/like/add': needsLogin((call) => {
    const like = markOf(call)
    mark(postLikes, like)
    return rewardOnce(like.memberId, `like ${like.postId}`, 2, '点赞帖子')
  }),
  'POST /api/frontapi/postdetail/post/like/delete': needsLogin((call) => unmark(postLikes, markOf(call))),
  'POST /api/frontapi/postdetail/post/collection/add': needsLogin((call) => mark(postFavorites, markOf(call))),
  'POST /api/frontapi/postdetail/post/collection/delete': needsLogin((call) => unmark(postFavorites, markOf(call))),

  'GET /api/frontapi/postdetail/post/comment/list': ({ query, member }) => {
    const post = seenPost(query.postId, member)
    const tops = remarksOf(post.id).filter(({ topId }) => !topId)
    const latestFirst = tops.toSorted((a, b) => b.createdAt - a.createdAt || b.id - a.id)
    return paged(latestFirst, query, (top) => ({
      ...remarkRow(top, member),
      subList: repliesOf(top)
        .slice(0, 1)
        .map((reply) => remarkRow(reply, member)),
    }))
  },
  'GET /api/frontapi/postdetail/post/comment/sub/list': ({ query, member }) => {
    const replies = repliesOf(remarkOf(query.parentCommentId))
    return paged(replies.slice(Number(query.filterFirst) || 0), query, (reply) => remarkRow(reply, member))
  },

  'POST /api/frontapi/postdetail/post/comment/add': needsLogin(({ body, member }) => {
    const content = String(body.content ?? '').trim()
    if (!content) throw refuse('评论内容不能为空', '599')
    if (content.length > 500) throw refuse('评论内容不能超过500字', '599')
    const post = seenPost(body.postId, member)
    if (post.auditStatus !== postStatuses.approved) throw refuse('帖子审核通过后才能评论', '599')
    const top = body.parentCommentId ? remarkOf(body.parentCommentId) : undefined
    const answered = body.replyCommentId ? remarkOf(body.replyCommentId) : top
    if ([top, answered].some((remark) => remark && remark.postId !== post.id)) throw refuse('评论不存在或已删除')
    const isDeeper = answered && answered.id !== top?.id
    const added = addRemark({
      postId: post.id,
      memberId: member.id,
      content,
      topId: top?.id,
      answeredId: isDeeper ? answered.id : undefined,
      answeredName: isDeeper ? memberById(answered.memberId)?.nickname : undefined,
      isHeld: needsCheck(content) || undefined,
    })
    if (added.isHeld) return null
    return { ...remarkRow(added, member), point: rewardOnce(member.id, `comment ${post.id}`, 5, '评论帖子') }
  }),
  /**
   * Deletes a comment, for its writer or for the author of the post. If the comment began a thread, all replies are
   * deleted, too. Otherwise they remain.
   */
  'POST /api/frontapi/postdetail/post/comment/delete': needsLogin(({ body, member }) => {
    const remark = remarkOf(body.id)
    const isAuthor = posts.some(({ id, memberId }) => id === remark.postId && memberId === member.id)
    if (remark.memberId !== member.id && !isAuthor) throw refuse('只能删除自己的评论')
    dropRows(postRemarks, ({ id, topId }) => id === remark.id || topId === remark.id)
  }),
  'POST /api/frontapi/postdetail/post/comment/like/add': needsLogin((call) => mark(remarkLikes, remarkMarkOf(call))),
  'POST /api/frontapi/postdetail/post/comment/like/delete': needsLogin((call) =>
    unmark(remarkLikes, remarkMarkOf(call)),
  ),
})
