import { getList, getNumber } from './ask'
import type { Id, Paging } from './types'

export interface TopicInfo {
  id: Id
  /** Without the "#" around it. */
  topicName: string
  /** How many posts it has. */
  num?: number
}

/** The topics with these ids, or a page of those whose name matches. */
export const topicList = (data: Partial<Paging> & { ids?: Id[]; topicName?: string }) =>
  getList<TopicInfo>('/api/frontapi/topicchoose/topic/list', data)
export const searchTopicList = (data: Paging) => getList<TopicInfo>('/api/frontapi/topicchoose/recommend/list', data)
/** The most topics that a post may have. */
export const topicMaxGet = () => getNumber('/api/frontapi/topicchoose/max/get', {})
