import { computed } from 'vue'
import { liveStatuses } from '@/api/codes/live'
import type { Id } from '@/api/types'
import { useRouter } from '@/kit/pages'

interface LiveRoomSummary {
  id: Id
  status: number
  title?: string
  coverImg?: string
}

const pageNames: Record<number, 'Livestream' | 'LiveBack' | undefined> = {
  [liveStatuses.running]: 'Livestream',
  [liveStatuses.ended]: 'LiveBack',
}

/**
 * Returns the name of the page for a live room, and a function that opens this page. While the room is live, it has a
 * page with the stream, and later one with the recording. An announced room has no page yet, so that `pageName` is
 * undefined, and `enter` does nothing.
 */
export function useLiveEntry(getRoom: () => LiveRoomSummary) {
  const pageName = computed(() => pageNames[getRoom().status])
  const router = useRouter()
  return {
    pageName,
    enter() {
      const { id: liveId, title, coverImg } = getRoom()
      if (pageName.value) void router.push({ name: pageName.value, params: { liveId }, given: { title, coverImg } })
    },
  }
}
