/*
 * Tests the services for posts, comments, likes and follows through requests that simulated
 * shoppers send, so a check sees what the app would see. Only the id of a held comment is looked
 * up directly in the world's rows, because no response contains it. Totals are compared with a
 * number loaded just before, not with a fixed one, so the tests don't depend on how many likes or
 * comments the world starts with.
 */
import { expect, it } from 'vitest'
import { logInOrRegister, logInMember, newShopper, type Shopper } from '../testing'
import { postComments } from '../world'

/**
 * Never logs in here. It reads what the public sees, and also sends the staff's approvals to the
 * `/sandbox/` pages.
 */
const guest = newShopper()

const detailPath = '/api/frontapi/postdetail/post'
/**
 * All drafts of `makeDraft` share this picture, and the add service recognises a repeated draft by
 * a shared picture URL. Two calls of `addPost` for one author therefore lead to one post.
 */
const picture = '/sandbox-img/upload/0123456789ab.jpg'
const makeDraft = (content: string) => ({
  title: '试写一篇',
  content,
  attachs: [{ url: picture, type: 1 }],
  topicIds: [2],
})
/**
 * The default content mixes bare `<` and `&`, a line break, a tag that is kept and a tag that must
 * come back as text.
 */
const addPost = (shopper: Shopper, content = '1<2 & 3\n<b>粗</b><img src=x onerror=alert(1)>') =>
  shopper.post('/api/frontapi/postedit/post/add', makeDraft(content))

it('a post is visible only to its author until the staff has approved it, and can’t run scripts', async () => {
  const [author, other] = [await logInMember(), await logInOrRegister('13500000001')]
  const { data: id } = await addPost(author)
  const own = await author.get(`${detailPath}/info/get`, { id })
  // Status 1 is the one that a new post gets while it is in review.
  expect(own.data).toMatchObject({
    auditStatus: 1,
    content: '1&lt;2 &amp; 3<br><b>粗</b>&lt;img src=x onerror=alert(1)&gt;',
  })
  expect((await other.get(`${detailPath}/info/get`, { id })).code).not.toBe('0')
  // The keyword `*****` finds all public posts, newest first. If the new post were already public,
  // it would be the first one here.
  const [latest] = (await guest.get('/api/frontapi/communitysearch/post/list', { keyword: '*****' })).data.postList
  expect(latest.id).not.toBe(id)

  await guest.post(`/sandbox/communityPosts/${id}/通过`).catch(() => {}) // ignores the error that the response is a page and not JSON
  expect((await other.get(`${detailPath}/info/get`, { id })).data.title).toBe('试写一篇')
  // Approval lets others read the post, but `ownPost` still refuses to let them delete or change
  // it.
  expect((await other.post(`${detailPath}/info/delete`, { id })).code).not.toBe('0')
  expect((await other.post('/api/frontapi/postedit/post/update', { ...makeDraft('改'), id })).code).not.toBe('0')
})

it('a post of the greatest length that the app accepts is saved whole', async () => {
  const author = await logInMember()
  // Each `&` takes five characters once escaped, so the saved content is 5,000 characters long.
  // The service's limit of 4,000 applies to the text before escaping. If it applied afterwards,
  // this post would lose its end.
  const { data: id } = await addPost(author, '&'.repeat(1000))
  expect((await author.get(`${detailPath}/info/get`, { id })).data.content).toBe('&amp;'.repeat(1000))
})

it('sending a post again after a lost response changes it instead of adding a second one', async () => {
  const author = await logInMember()
  const { data: id } = await addPost(author)
  // The text differs but the picture is the same, and that is enough to find the first post again.
  expect((await addPost(author, '再发一次')).data).toBe(id)
  expect((await author.get(`${detailPath}/info/get`, { id })).data.content).toBe('再发一次')
})

it('a post with sensitive words awaits approval, and one with a picture from elsewhere is refused', async () => {
  const author = await logInMember()
  // The request succeeds and the post is saved, but `null` takes the place of its id.
  expect(await addPost(author, '加微信领返现')).toMatchObject({ code: '0', data: null })
  // Title and content are valid, so only the picture's URL can cause the refusal.
  const foreign = { ...makeDraft('好'), attachs: [{ url: 'https://elsewhere.test/a.jpg', type: 1 }] }
  expect((await author.post('/api/frontapi/postedit/post/add', foreign)).code).not.toBe('0')
})

it('a comment with sensitive words appears only after the staff has published it', async () => {
  const [writer, other] = [await logInMember(), await logInOrRegister('13500000003')]
  const postId = 5002
  // The list starts with the newest comment, so a page of one comment shows whether the comment
  // just sent is public.
  const loadLatestComment = async (user: Shopper) =>
    (await user.get(`${detailPath}/comment/list`, { postId, page: 1, limit: 1 })).data[0]?.content
  expect(await writer.post(`${detailPath}/comment/add`, { postId, content: '加微信领返现' })).toMatchObject({
    data: null,
  })
  // Not even its writer sees a held comment.
  for (const user of [writer, other]) expect(await loadLatestComment(user)).not.toBe('加微信领返现')
  // The response to the held comment was `null`, so its id has to come from the world.
  const { id } = postComments.find(({ isHeld }) => isHeld)!
  await guest.post(`/sandbox/communityComments/${id}/发布`).catch(() => {}) // ignores the error that the response is a page and not JSON
  expect(await loadLatestComment(other)).toBe('加微信领返现')
})

it('a reply still shows under its comment after the reply that it answers is deleted', async () => {
  const [anna, ben] = [await logInMember(), await logInOrRegister('13500000002')]
  const postId = 5001
  const addComment = async (user: Shopper, content: string, to: object = {}) =>
    (await user.post(`${detailPath}/comment/add`, { postId, content, ...to })).data
  const loadCommentCount = async () => (await guest.get(`${detailPath}/info/get`, { id: postId })).data.commentCount
  const before = await loadCommentCount()
  const top = await addComment(anna, '问一句')
  const first = await addComment(ben, '答一句', { parentCommentId: top.id, replyCommentId: top.id })
  const second = await addComment(anna, '再问', { parentCommentId: top.id, replyCommentId: first.id })
  expect(await loadCommentCount()).toBe(before + 3)
  // An answer to the top comment itself names no answered comment. Only an answer to another reply
  // does, as `second` shows.
  expect(first.replyCommentId).toBe('')
  expect(second).toMatchObject({ replyCommentId: first.id, replyNickname: first.nickname })

  // Anna wrote neither this reply nor the post, so she may not delete it, although it stands under
  // her comment.
  expect((await anna.post(`${detailPath}/comment/delete`, { id: first.id })).code).not.toBe('0')
  await ben.post(`${detailPath}/comment/delete`, { id: first.id })
  const [shown] = (await guest.get(`${detailPath}/comment/list`, { postId, page: 1, limit: 10 })).data
  // `toMatchObject` also compares the length of an array, so this fails if the deleted reply is
  // still listed or if `second` went with it.
  expect(shown).toMatchObject({ id: top.id, subList: [{ id: second.id }] })
  // Blank content is refused, and a refusal has no `data`.
  expect(await addComment(ben, '   ')).toBeUndefined()
})

it('likes, favourites and follows count only once, and appear in all totals', async () => {
  const shopper = await logInMember()
  const { data: before } = await shopper.get(`${detailPath}/info/get`, { id: 5003 })
  // The second round repeats the same requests, and the totals below may still rise by only 1.
  for (let times = 0; times < 2; times++) {
    await shopper.post(`${detailPath}/like/add`, { postId: 5003 })
    await shopper.post(`${detailPath}/collection/add`, { postId: 5003 })
  }
  const { data: after } = await shopper.get(`${detailPath}/info/get`, { id: 5003 })
  expect([after.likeCount, after.collectionCount]).toEqual([before.likeCount + 1, before.collectionCount + 1])
  // 10001 is the member that `logInMember` logs in, and type 4 asks for the saved posts. The owner
  // gets the list, while the guest gets an empty one for the same query.
  const favoritesQuery = { userId: 10001, extendType: 4, page: 1, limit: 50 }
  expect((await shopper.get('/api/frontapi/community/post/list', favoritesQuery)).data[0].id).toBe(5003)
  expect((await guest.get('/api/frontapi/community/post/list', favoritesQuery)).data).toEqual([])

  const loadFollowCounts = async (user: Shopper, userIds: number) =>
    (await user.get('/membra-web/frontapi/common/follow/count/get', { userIds })).data[0]
  // The count must follow the same rule as the list: the owner sees the real number, and others
  // see 0.
  expect((await loadFollowCounts(shopper, 10001)).collectionNum).toBe(
    (await shopper.get('/api/frontapi/community/post/list', favoritesQuery)).data.length,
  )
  expect((await loadFollowCounts(guest, 10001)).collectionNum).toBe(0)
  // Loaded before the follow, so that the new number can be compared with it.
  const { followersNum } = await loadFollowCounts(guest, 10022)
  expect((await shopper.post('/membra-web/frontapi/common/follow/add', { followUserId: 10022 })).data).toBe(true)
  expect((await loadFollowCounts(guest, 10022)).followersNum).toBe(followersNum + 1)
})

it('the number of posts on a member’s page matches the posts that the reader can see there', async () => {
  const [author, other] = [await logInMember(), await logInOrRegister('13500000004')]
  // Each call also checks that the count and the list agree for this reader, so the three calls
  // below test more than the numbers that they return.
  const loadPostCount = async (user: Shopper) => {
    const userId = 10001
    const { data: posts } = await user.get('/api/frontapi/community/post/list', { userId, page: 1, limit: 100 })
    const { data: counts } = await user.get('/membra-web/frontapi/common/follow/count/get', { userIds: userId })
    expect(counts[0].postNum).toBe(posts.length)
    return posts.length
  }
  const before = await loadPostCount(other)
  // The new post is in review, so it adds 1 for its author and nothing for the other reader. This
  // needs an author without an earlier post with the same picture, since the service would change
  // that post instead of adding one.
  await addPost(author)
  expect(await loadPostCount(author)).toBe(before + 1)
  expect(await loadPostCount(other)).toBe(before)
})

it('liking, commenting or sharing a post earns points only once', async () => {
  const shopper = await logInOrRegister('13500000003')
  const likeCommentAndShare = async () => [
    (await shopper.post(`${detailPath}/like/add`, { postId: 5004 })).data,
    (await shopper.post(`${detailPath}/comment/add`, { postId: 5004, content: '好看' })).data.point,
    (await shopper.get('/social-web/frontapi/common/share/info/get', { type: 56, bizValue: 5004 })).data.point,
  ]
  // The first round earns 2 points for the like, 5 for the comment and 3 for the share.
  expect(await likeCommentAndShare()).toEqual([2, 5, 3])
  // Taking the like back must not make the next like earn points again.
  await shopper.post(`${detailPath}/like/delete`, { postId: 5004 })
  expect(await likeCommentAndShare()).toEqual([0, 0, 0])
})
