/*
 * Serves the topics that a post can have, in pages, and the maximum number per post. A topic's
 * count includes only approved posts, and is worked out anew for each row.
 */
import { postStatuses } from '@/api/codes/community'
import type { TopicInfo } from '@/api/topic'
import { toList, pageResponse, defineServices } from '../service'
import { maxTopicsPerPost, posts, postTopics, type PostTopic } from '../world'

export const topicRow = ({ id, name }: PostTopic): TopicInfo => ({
  id,
  topicName: name,
  num: posts.filter(({ auditStatus, topicIds }) => auditStatus === postStatuses.approved && topicIds.includes(id))
    .length,
})

export default defineServices({
  'GET /api/frontapi/topicchoose/recommend/list': ({ query }) => pageResponse(postTopics, query, topicRow),
  'GET /api/frontapi/topicchoose/topic/list': ({ query }) => {
    const ids = toList(query.ids).map(Number)
    // An empty ID list or a missing name doesn't restrict the result, so a request with neither
    // gets every topic. If both are present, a topic must match both.
    const found = postTopics.filter(
      ({ id, name }) => (!ids.length || ids.includes(id)) && name.includes(String(query.topicName ?? '')),
    )
    return pageResponse(found, query, topicRow)
  },
  'GET /api/frontapi/topicchoose/max/get': () => maxTopicsPerPost,
})
