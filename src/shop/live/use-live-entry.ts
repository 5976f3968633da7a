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

/** Returns the name of the page for a live room, and a function that opens it. An announced room has no page yet. */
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
