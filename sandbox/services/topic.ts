import { postStatuses } from '@/api/codes/community'
import type { TopicInfo } from '@/api/topic'
import { listOf, paged, services } from '../service'
import { mostTopics, posts, topics, type Topic } from '../world'

export const topicRow = ({ id, name }: Topic): TopicInfo => ({
  id,
  topicName: name,
  num: posts.filter(({ auditStatus, topicIds }) => auditStatus === postStatuses.approved && topicIds.includes(id))
    .length,
})

export default services({
  'GET /api/frontapi/topicchoose/recommend/list': ({ query }) => paged(topics, query, topicRow),
  'GET /api/frontapi/topicchoose/topic/list': ({ query }) => {
    const ids = listOf(query.ids).map(Number)
    const found = topics.filter(
      ({ id, name }) => (!ids.length || ids.includes(id)) && name.includes(String(query.topicName ?? '')),
    )
    return paged(found, query, topicRow)
  },
  'GET /api/frontapi/topicchoose/max/get': () => mostTopics,
})
