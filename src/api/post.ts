import { postAgain, sendAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord, postValue } from './ask'
import { type attachmentTypes, postOrders, type postStatuses, type postTypes, type userPosts } from './codes/community'
import { answeredAs, byLatestRow } from './has-arrived'
import type { TopicInfo } from './topic'
import type { CodeOf, Id, Paging } from './types'

export interface PostAttachment {
  url: string
  type: CodeOf<typeof attachmentTypes>
  /** A video's cover. */
  imageUrl?: string
}

export interface PostInfo {
  id: Id
  type: CodeOf<typeof postTypes>
  title: string
  /** May hold markup. */
  content?: string
  attachDTOList?: PostAttachment[]
  /** The author. */
  createUserid: Id
  userNickname?: string
  userIcon?: string
  createTimeStr?: string
  /** The same as "3分钟前". */
  timeStr?: string
  auditStatus: CodeOf<typeof postStatuses>
  /** Counts are in all, with the member's own. */
  likeCount: number
  selfLike: number
  collectionCount: number
  selfCollection: number
  commentCount: number
  postTopicList?: TopicInfo[]
  /** The product that the post shows, and its store. */
  mpId?: Id
  mpName?: string
  picUrl?: string
  storeId?: Id
  /** By either name the member follows the author. In lists it counts until `follow/batch/is/list` has answered. */
  isFollow?: boolean | number
  isFlow?: boolean | number
  /** They follow each other. */
  mutual?: boolean | number
}

interface PostSearch {
  pageNo: number
  pageSize: number
  /** "*****" asks for the recommended posts. */
  keyword: string
  /** The device id. */
  guid?: Id
  /** 4: a search for a word, which `historyList` remembers under this number. */
  historyType?: number
}

export interface PostQuery extends Paging {
  /** Whose posts. */
  userId?: Id
  extendType?: CodeOf<typeof userPosts>
  /** 1: the posts of those whom the user follows. */
  isFollow?: number
  topicId?: Id
  listOrderBy?: CodeOf<typeof postOrders>
}

interface PostUserSearch {
  currentPage: number
  itemsPerPage: number
  /** Empty: anybody. */
  userId: Id[]
  keyword: string
  guid?: Id
}

interface PostDraft {
  title: string
  /** As it was typed, with line breaks. */
  content: string
  attachs: PostAttachment[]
  topicIds: Id[]
  mpId?: Id
}

export const postList = (data: PostSearch) =>
  getRecord<{ postList?: PostInfo[]; postTopic?: TopicInfo[] }>('/api/frontapi/communitysearch/post/list', data)
export const userList = (data: PostUserSearch) =>
  getRecord<{ userList?: { userId: Id; nickname?: string; headPicUrl?: string }[] }>(
    '/api/frontapi/communitysearch/user/list',
    data,
  )
/** Posts of one kind: a user's, liked, followed, on a topic. */
export const postInfo = (data: PostQuery) => getList<PostInfo>('/api/frontapi/community/post/list', data)
/**
 * Answers the post's id, or nothing when its words are held for a closer look, as `infoUpdate` does. Either way the post is
 * under review.
 */
export function infoAdd(data: PostDraft, ownId: () => Promise<Id>) {
  async function latest() {
    const userId = await ownId()
    // Unless asked otherwise, some services tell the most liked first.
    return (await postInfo({ userId, page: 1, limit: 100, listOrderBy: postOrders.newest })).data
  }
  return sendOnce({
    name: 'post',
    place: 'MyCommunityAccount',
    content: data,
    send: () => postValue<unknown>('/api/frontapi/postedit/post/add', data),
    ...answeredAs(byLatestRow(latest), ({ id }) => ({ data: id })),
  })
}
/** Changes a post. */
export const infoUpdate = (data: PostDraft & { id: Id }) =>
  sendAgain(() => postValue<unknown>('/api/frontapi/postedit/post/update', data, { noFormHasValue: true }))
/** Answers the points won: the service books them, as those for a comment or a share. */
export const likeAdd = (data: { postId: Id }) => postAgain<number>('/api/frontapi/postdetail/post/like/add', data)
export const likeDelete = (data: { postId: Id }) => postAgain('/api/frontapi/postdetail/post/like/delete', data)
