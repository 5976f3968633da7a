import { postWithRetry, sendWithRetry, sendOnce } from '@/utils/sending'
import { getList, getRecord, postValue } from './requests'
import {
  type attachmentTypes,
  postSorts,
  type postStatuses,
  type postTypes,
  type userPostLists,
} from './codes/community'
import { withResponseFromRow, findByLatestRow } from './find-outcome'
import type { TopicInfo } from './topic'
import type { CodeOf, Id, Paging } from './types'

export interface PostAttachment {
  url: string
  type: CodeOf<typeof attachmentTypes>
  /** Cover picture of a video. */
  imageUrl?: string
}

export interface PostInfo {
  id: Id
  type: CodeOf<typeof postTypes>
  title: string
  /** Text of the post, which may contain HTML. */
  content?: string
  attachDTOList?: PostAttachment[]
  /** Id of the author. */
  createUserid: Id
  userNickname?: string
  userIcon?: string
  createTimeStr?: string
  /** Time since the post was written, such as "3分钟前". */
  timeStr?: string
  auditStatus: CodeOf<typeof postStatuses>
  /** Number of likes, including the member's own. */
  likeCount: number
  /** 1 if the member likes the post. */
  selfLike: number
  /** Number of members who have saved the post, including this member. */
  collectionCount: number
  /** 1 if the member has saved the post. */
  selfCollection: number
  commentCount: number
  postTopicList?: TopicInfo[]
  /** Id of the product that the post shows. */
  mpId?: Id
  mpName?: string
  picUrl?: string
  /** Id of the store that sells the product. */
  storeId?: Id
  /** Whether the member follows the author. Needed only on the post's own page, since lists read `isFlow`. */
  isFollow?: boolean | number
  /**
   * Whether the member follows the author. Needed only in lists, since the post's own page reads `isFollow`. For
   * members, the value from `follow/batch/is/list` replaces this one as soon as it has arrived.
   */
  isFlow?: boolean | number
  /** Whether the member and the author follow each other. */
  mutual?: boolean | number
}

interface PostSearch {
  pageNo: number
  pageSize: number
  /** Search text. "*****" finds the recommended posts. */
  keyword: string
  /** Random id of this phone, under which the search history is stored. */
  guid?: Id
  /** With 4, the search text is added to the community's search history, which `historyList` returns for this number. */
  historyType?: number
}

export interface PostQuery extends Paging {
  /**
   * Id of the author. With `extendType`, this is the id of the member who has liked or saved the posts. With
   * `isFollow`, this is the id of the member who is logged in.
   */
  userId?: Id
  extendType?: CodeOf<typeof userPostLists>
  /** 1 finds only posts of authors whom the logged-in member follows. */
  isFollow?: number
  topicId?: Id
  listOrderBy?: CodeOf<typeof postSorts>
}

interface PostUserSearch {
  currentPage: number
  itemsPerPage: number
  /** Always empty, since the search covers all members. */
  userId: Id[]
  keyword: string
  guid?: Id
}

interface PostDraft {
  title: string
  /** Text as the author has typed it, with line breaks. */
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
/** Returns posts of one kind, such as a member's posts, liked posts, posts of followed members or posts on a topic. */
export const postInfo = (data: PostQuery) => getList<PostInfo>('/api/frontapi/community/post/list', data)
/**
 * Adds a post, which then waits for approval. Returns the post's id, or nothing if the text is held for a closer check.
 */
export function infoAdd(data: PostDraft, ownId: () => Promise<Id>) {
  async function loadLatestPosts() {
    const userId = await ownId()
    // Some services return the most liked posts first unless the request asks for another order.
    return (await postInfo({ userId, page: 1, limit: 100, listOrderBy: postSorts.newest })).data
  }
  return sendOnce({
    name: 'post',
    resultPage: 'MyCommunityAccount',
    content: data,
    send: () => postValue<unknown>('/api/frontapi/postedit/post/add', data),
    ...withResponseFromRow(findByLatestRow(loadLatestPosts), ({ id }) => ({ data: id })),
  })
}
/**
 * Changes a post, which then waits for approval. Returns the post's id, or nothing if the text is held for a closer
 * check.
 */
export const infoUpdate = (data: PostDraft & { id: Id }) =>
  sendWithRetry(
    (options) => postValue<unknown>('/api/frontapi/postedit/post/update', data, { ...options, noFormHasValue: true }),
    `post ${data.id}`,
  )
/**
 * Likes a post. Returns the points won. The service must add them to the member's account, as it does for a comment or
 * a share.
 */
export const likeAdd = (data: { postId: Id }) => postWithRetry<number>('/api/frontapi/postdetail/post/like/add', data)
export const likeDelete = (data: { postId: Id }) => postWithRetry('/api/frontapi/postdetail/post/like/delete', data)
