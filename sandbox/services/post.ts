import type { PostInfo } from '@/api/post'
import { wordsOf } from '../search/find'
import { listOf, needsLogin, paged, pageOf, refuse, services, type Call } from '../service'
import { follows, goodsOf, members, now, postLikes, posts, timeText, topics, type Member, type Post } from '../world'
import { topicRow } from './topic'

const likesOf = (postId: number) => postLikes.filter((like) => like.postId === postId)

function agoText(time: number) {
  const minutes = Math.floor((now() - time) / 60_000)
  if (minutes < 60) return `${Math.max(minutes, 1)}分钟前`
  return minutes < 24 * 60 ? `${Math.floor(minutes / 60)}小时前` : `${Math.floor(minutes / 60 / 24)}天前`
}

function postRow(post: Post, viewer?: Member): PostInfo {
  const author = members.find(({ id }) => id === post.memberId)!
  const product = goodsOf(post.productId)?.product
  const likes = likesOf(post.id)
  return {
    id: post.id,
    type: 1,
    title: post.title,
    content: post.content,
    attachDTOList: post.pictures.map((url) => ({ url, type: 1 })),
    createUserid: author.id,
    userNickname: author.nickname,
    userIcon: author.headPicUrl,
    isFlow: isFollowing(viewer, author.id),
    createTimeStr: timeText(post.createdAt),
    timeStr: agoText(post.createdAt),
    auditStatus: post.auditStatus,
    likeCount: post.likes + likes.length,
    selfLike: likes.some(({ memberId }) => memberId === viewer?.id) ? 1 : 0,
    collectionCount: post.collections,
    selfCollection: 0,
    commentCount: post.comments,
    postTopicList: topics.filter(({ id }) => id === post.topicId).map(topicRow),
    mpId: product?.id,
    mpName: product?.name,
    picUrl: product?.pictures[0],
    storeId: product?.storeId,
  }
}

const isFollowing = (member: Member | undefined, userId: number) =>
  follows.some((follow) => follow.memberId === member?.id && follow.userId === userId)

/** Others see a post once it is approved. */
const seenBy = (member?: Member) => posts.filter((post) => post.auditStatus === 2 || post.memberId === member?.id)

function findPosts({ query, member }: Call) {
  const user = Number(query.userId)
  const found = seenBy(member).filter((post) => {
    if (query.topicId) return post.topicId === Number(query.topicId)
    if (Number(query.isFollow)) return isFollowing(member, post.memberId)
    if (Number(query.extendType) === 2) return likesOf(post.id).some(({ memberId }) => memberId === user)
    return !user || (post.memberId === user && Number(query.extendType) !== 4)
  })
  const isHottest = Number(query.listOrderBy) === 1
  return found.toSorted((a, b) => (isHottest ? b.likes - a.likes : b.createdAt - a.createdAt))
}

export default services({
  'GET /api/frontapi/communitysearch/post/list': ({ query, member }) => {
    const words = wordsOf(query.keyword)
    const isMeant = (text: string) => words.every((word) => text.toLowerCase().includes(word))
    const found = seenBy(member).filter(({ title, content }) => isMeant(`${title} ${content}`))
    return {
      postList: pageOf(found, query).rows.map((post) => postRow(post, member)),
      postTopic: topics.filter(({ name }) => isMeant(name)).map(topicRow),
    }
  },
  'GET /api/frontapi/community/post/list': (call) =>
    paged(
      findPosts(call).map((post) => postRow(post, call.member)),
      call.query,
    ),

  // Answers the points won; likes earn none.
  'POST /api/frontapi/postdetail/post/like/add': needsLogin(({ body, member }) => {
    const post = seenBy(member).find(({ id }) => id === Number(body.postId))
    if (!post) throw refuse('帖子不存在')
    if (!likesOf(post.id).some(({ memberId }) => memberId === member.id))
      postLikes.push({ postId: post.id, memberId: member.id })
    return 0
  }),
  'POST /api/frontapi/postdetail/post/like/delete': needsLogin(({ body, member }) => {
    const place = postLikes.findIndex((like) => like.postId === Number(body.postId) && like.memberId === member.id)
    if (place >= 0) postLikes.splice(place, 1)
  }),

  'GET /membra-web/frontapi/common/follow/batch/is/list': ({ query, member }) =>
    listOf(query.userIds).map((text) => {
      const userId = Number(text)
      const other = members.find(({ id }) => id === userId)
      const isFlow = isFollowing(member, userId)
      return { userId, isFlow, isMutual: isFlow && !!member && isFollowing(other, member.id) }
    }),
})
