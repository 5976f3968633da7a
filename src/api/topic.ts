import { getList, getNumber } from './requests'
import type { Id, Paging } from './types'

export interface TopicInfo {
  id: Id
  /** Name of the topic, without the "#" before and after it. */
  topicName: string
  /** Number of posts on the topic. */
  num?: number
}

/** Returns the topics with these `ids`, or a page of the topics whose name matches `topicName`. */
export const topicList = (data: Partial<Paging> & { ids?: Id[]; topicName?: string }) =>
  getList<TopicInfo>('/api/frontapi/topicchoose/topic/list', data)
export const searchTopicList = (data: Paging) => getList<TopicInfo>('/api/frontapi/topicchoose/recommend/list', data)
/** Returns the largest number of topics that a post may have. */
export const topicMaxGet = () => getNumber('/api/frontapi/topicchoose/max/get', {})
