import { defineStore } from 'pinia'
import type { Id } from '@/api/types'

interface Topic {
  id: Id
  topicName: string
}

/** Topics that the member has chosen for a post. */
export const useTopicStore = defineStore('topic', {
  state: () => ({ list: [] as Topic[] }),
  actions: {
    setChooseTopic(list: Topic[]) {
      this.list = [...list]
    },
  },
})
