/*
 * Lists, searches, adds and changes posts, and builds the row in which the app receives a post.
 * Lists go from `findPosts`, which decides what the reader may see and in which order, through
 * paging to `postRow`. New and changed posts both pass through `readPost`, which refuses invalid
 * input before anything is saved and puts the post in review. `postRow`, `agoText` and `ownPost`
 * also serve the page of a single post, so a change to them shows there too.
 */
import type { PostInfo } from '@/api/post'
import { attachmentTypes, postSorts, postStatuses, postTypes, userPostLists } from '@/api/codes/community'
import { searchHistoryTypes } from '@/api/codes/search'
import { searchWordsOf } from './search/find'
import { saveSearchWord } from './search/history'
import {
  refuseExpiredLogin,
  needsLogin,
  defineAlternatives,
  pageResponse,
  paginate,
  refuse,
  defineServices,
  type Call,
  type MemberCall,
} from '../service'
import { isPublicUpload } from '../uploads'
import {
  productAndSkuById,
  singleStoreFilter,
  isFollowing,
  memberById,
  members,
  maxTopicsPerPost,
  containsBannedWord,
  nextId,
  now,
  postFavorites,
  postLikes,
  posts,
  postsVisibleTo,
  publicCommentsOn,
  timeText,
  postTopics,
  toSafeHtml,
  type Member,
  type Post,
} from '../world'
import { topicRow } from './topic'

/**
 * Rounds down to whole units: 59 minutes stay minutes, 60 become 1 hour, 1,439 are 23 hours and
 * 1,440 become 1 day. Anything under a minute, or a time in the future, shows as 1 minute.
 */
export function agoText(time: number) {
  const minutes = Math.floor((now() - time) / 60_000)
  if (minutes < 60) return `${Math.max(minutes, 1)}分钟前`
  return minutes < 24 * 60 ? `${Math.floor(minutes / 60)}小时前` : `${Math.floor(minutes / 60 / 24)}天前`
}

/**
 * Adds the rows of likes given in the sandbox to the number that the post itself holds.
 */
const likeCountOf = ({ id, likes }: Post) => likes + postLikes.filter(({ postId }) => postId === id).length

/**
 * Builds the row for one viewer, who may be absent. The query matters only for the filter by
 * store, and the viewer decides on the like, favourite and follow fields and on whether a product
 * of another store appears.
 */
export function postRow(post: Post, { query, member: viewer }: Pick<Call, 'query' | 'member'>): PostInfo {
  const author = memberById(post.memberId)!
  // In the app of a single store, posts don't show products of other stores. Their author still gets these products, or
  // else they would be lost when the author edits the post.
  const isShown = post.memberId === viewer?.id || singleStoreFilter(query)(post)
  // For a hidden product, all fields taken from it below stay undefined.
  const product = isShown ? productAndSkuById(post.productId)?.product : undefined
  const [likes, favorites] = [postLikes, postFavorites].map((rows) => rows.filter(({ postId }) => postId === post.id))
  const isFromViewer = (row: { memberId: number }) => row.memberId === viewer?.id
  // Must be false without a viewer, since `mutual` below reads the viewer's id whenever this is
  // true.
  const isFollow = isFollowing(viewer?.id, author.id)
  return {
    id: post.id,
    type: postTypes.members,
    title: post.title,
    content: post.content,
    attachDTOList: post.attachments,
    createUserid: author.id,
    userNickname: author.nickname,
    userIcon: author.headPicUrl,
    isFollow,
    mutual: isFollow && isFollowing(author.id, viewer!.id),
    createTimeStr: timeText(post.createdAt),
    timeStr: agoText(post.createdAt),
    auditStatus: post.auditStatus,
    likeCount: likeCountOf(post),
    selfLike: likes.some(isFromViewer) ? 1 : 0,
    collectionCount: post.collections + favorites.length,
    selfCollection: favorites.some(isFromViewer) ? 1 : 0,
    commentCount: publicCommentsOn(post.id).length,
    postTopicList: post.topicIds.flatMap((id) => postTopics.filter((topic) => topic.id === id)).map(topicRow),
    mpId: product?.id,
    mpName: product?.name,
    picUrl: product?.pictures[0],
    storeId: product?.storeId,
  }
}

/** Returns the posts that a member has liked or saved. The post that was liked or saved last comes first. */
const postsLikedOrSavedBy = (rows: { postId: number; memberId: number }[], member: number, visiblePosts: Post[]) =>
  rows
    .filter(({ memberId }) => memberId === member)
    .toReversed()
    .flatMap(({ postId }) => visiblePosts.filter(({ id }) => id === postId))

/**
 * Applies one filter at most, in the order saved, liked, topic, followed, author. With both
 * `topicId` and `userId`, for example, the user has no effect. Without any of them, it returns all
 * posts that the reader can see.
 */
function findPosts({ query, member }: Call) {
  // Becomes `NaN` without a `userId`. This equals no member's id, and counts as no user in the
  // filter below.
  const user = Number(query.userId)
  const visiblePosts = postsVisibleTo(member?.id)
  // Saved posts are shown only to the member who has saved them.
  if (Number(query.extendType) === userPostLists.saved)
    return user === member?.id ? postsLikedOrSavedBy(postFavorites, user, visiblePosts) : []
  if (Number(query.extendType) === userPostLists.liked) return postsLikedOrSavedBy(postLikes, user, visiblePosts)
  // Readers also see their own posts that await approval. A topic's list leaves these out, while
  // the list of an author keeps them.
  const found = visiblePosts.filter((post) => {
    if (query.topicId)
      return post.auditStatus === postStatuses.approved && post.topicIds.includes(Number(query.topicId))
    if (Number(query.isFollow)) return isFollowing(member?.id, post.memberId)
    return !user || post.memberId === user
  })
  const isHottest = Number(query.listOrderBy) === postSorts.hottest
  if (!isHottest) return found.toSorted((a, b) => b.createdAt - a.createdAt)
  // Counts the likes once per post, since counting goes through all likes and the sort compares
  // each post several times.
  const likes = new Map(found.map((post) => [post.id, likeCountOf(post)]))
  return found.toSorted((a, b) => likes.get(b.id)! - likes.get(a.id)!)
}

const listPosts = (call: Call) => pageResponse(findPosts(call), call.query, (post) => postRow(post, call))

/**
 * Hides the pictures' sizes, which real URLs may not contain. The viewer's own posts keep them, since the app sends
 * their URLs back when the member edits a post.
 */
function hidePictureSizes(rows: PostInfo[], member?: Member) {
  // Takes the pictures of other members' posts only. `%5F` is the encoded form of `_`, so the URL
  // still means the same path while a search for `_` finds nothing.
  const files = rows.filter(({ createUserid }) => createUserid !== member?.id).flatMap((row) => row.attachDTOList ?? [])
  for (const file of files) file.url = file.url?.replaceAll('_', '%5F')
}

export const alternatives = defineAlternatives({
  'GET /api/frontapi/communitysearch/post/list': ({ data }, { member }) => hidePictureSizes(data.postList, member),
  // A real service may sort the posts of one author by likes, unless the request asks for another order.
  'GET /api/frontapi/community/post/list': (response, call) =>
    call.query.userId && call.query.listOrderBy === undefined
      ? { ...response, ...listPosts({ ...call, query: { ...call.query, listOrderBy: postSorts.hottest } }).fields }
      : response,
})

/**
 * Checks a draft and returns the fields to save, but saves nothing itself. `saved` is the post
 * being changed, and is absent for a new one.
 */
function readPost({ body, member, origin }: MemberCall, saved?: Post) {
  const title = String(body.title ?? '').slice(0, 20)
  // The cut comes before the escaping, which makes text longer: 1,000 `&` become 5,000 characters.
  // A cut afterwards could lose text within the limit or split an escaped character.
  const content = toSafeHtml(String(body.content ?? '').slice(0, 4000))
  // Unknown topics are dropped without a refusal, so only known ones count towards the maximum.
  const topicIds = ((body.topicIds as unknown[]) ?? [])
    .map(Number)
    .filter((id) => postTopics.some((topic) => topic.id === id))
  const urls = ((body.attachs as { url?: unknown }[]) ?? []).map(({ url }) => String(url))
  if (!title || !content) throw refuse('请填写标题和内容')
  if (!urls.length || urls.length > 9) throw refuse('请添加1到9张图片或一段视频')
  if (topicIds.length > maxTopicsPerPost) throw refuse(`最多只可选择${maxTopicsPerPost}个话题`)
  const attachments = urls.map((url) => {
    // An attachment that the post already has is kept with its type and needs no check of its URL.
    // Only new ones must be public uploads.
    const savedAttachment = saved?.attachments.find((medium) => medium.url === url)
    if (!savedAttachment && !isPublicUpload(url, origin)) throw refuse('图片还未上传成功，请重试')
    return savedAttachment ?? { url, type: /\.(mp4|mov)$/.test(url) ? attachmentTypes.video : attachmentTypes.picture }
  })
  if (attachments.filter(({ type }) => type === attachmentTypes.video).length > 1) throw refuse('最多添加一段视频')
  // An id without a product leaves the post without one.
  const productId = productAndSkuById(body.mpId)?.product.id
  // Each change sends the post back to review. `refusal` has to be listed although it is
  // undefined, because `Object.assign` would otherwise leave the old reason in place.
  const state = { auditStatus: postStatuses.inReview, refusal: undefined }
  return { memberId: member.id, title, content, attachments, topicIds, productId, ...state }
}

/**
 * Returns `result`, or `null` for a post with banned words. The staff checks all posts, whether or not they contain
 * such words.
 */
const nullIfBannedWords = <Result>({ title, content }: Pick<Post, 'title' | 'content'>, result: Result) =>
  containsBannedWord(`${title} ${content}`) ? null : result

/**
 * Searches all posts, whatever their status, so that members can also change or delete a post that
 * isn't approved.
 */
export function ownPost(id: unknown, member: Member) {
  const post = posts.find((post) => post.id === Number(id))
  if (!post) throw refuse('帖子不存在或已删除')
  if (post.memberId !== member.id) throw refuse('只能修改自己的帖子')
  return post
}

export default defineServices({
  'GET /api/frontapi/communitysearch/post/list': ({ query, member }) => {
    // Saves the word with the first page only, so that loading further pages doesn't save it
    // again.
    if (Number(query.historyType) === searchHistoryTypes.community && Number(query.pageNo) === 1) saveSearchWord(query)
    const isAll = query.keyword === '*****'
    // With no words, `hasAllWords` is true for any text, so `*****` finds all posts.
    const words = isAll ? [] : searchWordsOf(query.keyword)
    // Only the text is put in lower case here, so `searchWordsOf` must return its words in lower
    // case.
    const hasAllWords = (text: string) => words.every((word) => text.toLowerCase().includes(word))
    // Called without the member, so authors don't find their own unapproved posts here. The member
    // still goes to `postRow` for the likes and follows.
    const found = postsVisibleTo()
      .filter(({ title, content }) => hasAllWords(`${title} ${content}`))
      .toSorted((a, b) => b.createdAt - a.createdAt)
    return {
      postList: paginate(found, query).rows.map((post) => postRow(post, { query, member })),
      postTopic: isAll ? [] : postTopics.filter(({ name }) => hasAllWords(name)).map(topicRow),
    }
  },
  'GET /api/frontapi/communitysearch/user/list': ({ query }) => {
    const name = String(query.keyword ?? '').toLowerCase()
    // Without a name, nobody is found. Otherwise an empty text would match every nickname.
    const found = members.filter(({ nickname }) => name && nickname.toLowerCase().includes(name))
    const userList = paginate(found, query).rows.map(({ id, nickname, headPicUrl }) => ({
      userId: id,
      nickname,
      headPicUrl,
    }))
    return { userList }
  },
  'GET /api/frontapi/community/post/list': (call) =>
    (Number(call.query.extendType) === userPostLists.saved ? refuseExpiredLogin(listPosts) : listPosts)(call),

  'POST /api/frontapi/postedit/post/add': needsLogin((call) => {
    const draft = readPost(call)
    // After a lost response, the app sends the same uploads again. The second request then changes the first post
    // instead of adding another.
    const files = draft.attachments.map(({ url }) => url)
    // One shared picture is enough for a match, but only among the posts of the same member.
    const sent = posts.find(
      ({ memberId, attachments }) => memberId === draft.memberId && attachments.some(({ url }) => files.includes(url)),
    )
    const post = sent ?? { ...draft, id: nextId(posts), createdAt: now(), likes: 0, collections: 0 }
    // The draft has no id, date or counts, so the first post keeps its own.
    if (sent) Object.assign(sent, draft)
    else posts.push(post)
    return nullIfBannedWords(post, post.id)
  }),
  'POST /api/frontapi/postedit/post/update': needsLogin((call) => {
    const post = ownPost(call.body.id, call.member)
    // Renamed because `readPost` reads the product from `mpId`, as in a request.
    const { productId: mpId, topicIds } = post
    // The saved product and topics apply only if the request leaves them out, since its own fields
    // come last. Title, content and attachments have no such default. If `readPost` refuses,
    // nothing has been assigned and the post stays as it was.
    Object.assign(post, readPost({ ...call, body: { mpId, topicIds, ...call.body } }, post))
    return nullIfBannedWords(post, post.id)
  }),
})
