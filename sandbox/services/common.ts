/*
 * Serves the legal terms, both as web pages and as data, and the follows between members together
 * with the counts derived from them. A follow is a row of the shared `memberFollows`, in which
 * `memberId` follows `userId`. Adding and deleting change that array in place, and lists and
 * counts are computed from it on each request, so a change shows at once. Guests may read lists
 * and counts, but changing a follow needs a login.
 */
import { termsTypes } from '@/api/codes/member'
import type { FollowCount, FollowUser, MemberInfo } from '@/api/common'
import { toList, needsLogin, pageResponse, refuse, defineServices, type MemberCall } from '../service'
import {
  dropRows,
  memberFollows,
  isFollowing,
  memberLevelOf,
  members,
  postFavorites,
  postLikes,
  postsVisibleTo,
  termsByType,
  type Member,
} from '../world'

/** Returns the numbers of a member's posts, likes and followers. Posts that the viewer can't see don't count. */
export function communityCountsOf(userId: number, viewer?: Member): FollowCount {
  // Visibility depends on the viewer, so two viewers can get different counts for the same member.
  const visiblePosts = postsVisibleTo(viewer?.id)
  const ids = new Set(visiblePosts.map(({ id }) => id))
  const own = visiblePosts.filter(({ memberId }) => memberId === userId)
  // Counts what the member has liked or saved, whoever wrote the post. `liked` below goes the
  // other way: it holds the likes that the member's own posts received.
  const likedOrSavedPostCount = (rows: { postId: number; memberId: number }[]) =>
    rows.filter(({ postId, memberId }) => memberId === userId && ids.has(postId)).length
  const liked = postLikes.filter(({ postId }) => own.some(({ id }) => id === postId))
  // The sum for `wasLikeNum` starts at the number of rows in `postLikes` and adds the `likes`
  // stored with each post. Two posts with 10 and 5 stored likes and 2 rows give 17.
  return {
    userId,
    wasLikeNum: own.reduce((sum, { likes }) => sum + likes, liked.length),
    followingNum: memberFollows.filter((follow) => follow.memberId === userId).length,
    followersNum: memberFollows.filter((follow) => follow.userId === userId).length,
    postNum: own.length,
    likeNum: likedOrSavedPostCount(postLikes),
    // The number of favourites is shown only to the member who has them.
    collectionNum: userId === viewer?.id ? likedOrSavedPostCount(postFavorites) : 0,
  }
}

const followUserRow = ({ id, nickname, headPicUrl }: Member, viewer?: Member): FollowUser => {
  const { postNum, followersNum } = communityCountsOf(id, viewer)
  // Stays false for guests and needs a follow in both directions.
  const isMutual = !!viewer && isFollowing(viewer.id, id) && isFollowing(id, viewer.id)
  return { userId: id, nickname, headPicUrl, postNum, followersNum, isMutual }
}

/**
 * Checks the target for both adding and deleting a follow. A missing id becomes NaN, which equals
 * no member's id, so it is refused as an unknown user.
 */
function requestedUserId({ body, member }: MemberCall) {
  const userId = Number(body.followUserId)
  if (userId === member.id) throw refuse('不能关注自己')
  if (!members.some(({ id }) => id === userId)) throw refuse('用户不存在')
  return userId
}

/** Returns a page with legal terms. The privacy prompt of the Android app links to these pages. */
function termsPageResponse({ title, content }: (typeof termsByType)[number]) {
  const head = `<meta charset="UTF-8" /><meta name="viewport" content="width=device-width" /><title>${title}</title>`
  const page = `<!doctype html><html lang="zh-CN">${head}<body style="font-family: system-ui"><h1>${title}</h1>${content}`
  return new Response(page, { headers: { 'content-type': 'text/html; charset=utf-8' } })
}

export default defineServices({
  'GET /privacy.html': () => termsPageResponse(termsByType[termsTypes.privacy]),
  'GET /agreement.html': () => termsPageResponse(termsByType[termsTypes.userAgreement]),

  'POST /membra-web/member/queryMember': needsLogin(({ member }): { listObj: MemberInfo[] } => ({
    listObj: [{ memberLevelName: memberLevelOf(member).name, makerFlagStr: '' }],
  })),
  'GET /membra-web/frontapi/common/entryTerms/list': ({ query }) =>
    toList(query.entryTypes).flatMap((type) => termsByType[Number(type)] ?? []),
  'GET /membra-web/frontapi/common/entryTerms/get': ({ query }) => {
    // An unknown type is refused here, whereas the list above just skips it.
    const found = termsByType[Number(query.entryType)]
    if (!found) throw refuse('协议内容不存在')
    return found
  },

  'GET /membra-web/frontapi/common/follow/list': ({ query, member }) => {
    const user = Number(query.userId)
    // Type 2 asks for the followers of the user. Any other value, even a missing one, gives the
    // members whom the user follows.
    const ids =
      Number(query.type) === 2
        ? memberFollows.filter(({ userId }) => userId === user).map(({ memberId }) => memberId)
        : memberFollows.filter(({ memberId }) => memberId === user).map(({ userId }) => userId)
    // New follows are pushed to the end, so reversing puts the latest first. `toReversed` works on
    // a copy, and ids without a member are dropped.
    const found = ids.toReversed().flatMap((id) => members.filter((person) => person.id === id))
    return pageResponse(found, query, (person) => followUserRow(person, member))
  },
  'GET /membra-web/frontapi/common/follow/count/get': ({ query, member }) =>
    toList(query.userIds).map((id) => communityCountsOf(Number(id), member)),
  'GET /membra-web/frontapi/common/follow/batch/is/list': ({ query, member }) =>
    toList(query.userIds).map((text) => {
      const userId = Number(text)
      const isFlow = isFollowing(member?.id, userId)
      // `member!` is read only if `isFlow` is true. This relies on `isFollowing` returning false
      // for a guest's undefined id; otherwise reading `id` would throw.
      return { userId, isFlow, isMutual: isFlow && isFollowing(userId, member!.id) }
    }),
  'POST /membra-web/frontapi/common/follow/add': needsLogin((call) => {
    const userId = requestedUserId(call)
    const { id } = call.member
    // The check keeps a repeated request from adding a second row, which would count one follower
    // twice. The result tells whether the other member follows back.
    if (!isFollowing(id, userId)) memberFollows.push({ memberId: id, userId })
    return isFollowing(userId, id)
  }),
  'POST /membra-web/frontapi/common/follow/delete': needsLogin((call) => {
    const userId = requestedUserId(call)
    // Both ids must match, so a follow in the opposite direction remains.
    dropRows(memberFollows, (follow) => follow.memberId === call.member.id && follow.userId === userId)
  }),
})
