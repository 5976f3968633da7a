import { askQuietly } from '@/utils/request/quietly'
import { postAgain, sendAgain, sendOnce } from '@/utils/sending'
import { getList, getRecord, postValue } from './ask'
import { answeredAs, byLatestRow } from './has-arrived'
import type { TopicInfo } from './topic'
import type { Id, Paging } from './types'

export interface PostAttachment {
  url: string
  /** 1 picture, 2 video. */
  type: number
  /** A video's cover. */
  imageUrl?: string
}

export interface PostInfo {
  id: Id
  /** 2: the author has a page of their own. */
  type: number
  title?: string
  content?: string
  attachDTOList?: PostAttachment[]
  /** The author. */
  createUserid: Id
  userNickname?: string
  userIcon?: string
  createTimeStr?: string
  timeStr?: string
  /** 1 under review, 2 approved, 3 refused, 4 can't be shared. */
  auditStatus: number
  likeCount: number
  selfLike: number
  collectionCount: number
  selfCollection: number
  commentCount: number
  postTopicList?: TopicInfo[]
  /** The product that the post shows. */
  mpId?: Id
  mpName?: string
  picUrl?: string
  storeId?: Id
  isFollow?: boolean | number
  isFlow?: boolean | number
  mutual?: boolean | number
}

interface PostSearch {
  pageNo: number
  pageSize: number
  /** "*****" asks for the recommended posts. */
  keyword: string
  /** The device id. */
  guid?: Id
  historyType?: number
}

export interface PostQuery extends Paging {
  userId?: Id
  /** 2 the posts that the user likes, 4 the favourites. */
  extendType?: number
  /** 1: the posts of those whom the user follows. */
  isFollow?: number
  topicId?: Id
  listOrderBy?: Id
}

interface PostUserSearch {
  currentPage: number
  itemsPerPage: number
  userId: Id[]
  keyword: string
  guid?: Id
}

interface PostDraft {
  title: string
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
/** Answers nothing when the post is held for review, as `infoUpdate` does. */
export function infoAdd(data: PostDraft, ownId: () => Promise<Id>) {
  async function latest() {
    const userId = await ownId()
    // Unless asked otherwise, some services tell the most liked first.
    return (await askQuietly(() => postInfo({ userId, page: 1, limit: 100, listOrderBy: 0 }))).data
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
/** Answers the points won. */
export const likeAdd = (data: { postId: Id }) => postAgain<number>('/api/frontapi/postdetail/post/like/add', data)
export const likeDelete = (data: { postId: Id }) => postAgain('/api/frontapi/postdetail/post/like/delete', data)
