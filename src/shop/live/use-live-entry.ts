import { computed } from 'vue'
import { liveStatuses } from '@/api/codes/live'
import type { Id } from '@/api/types'
import { useRouter } from '@/kit/pages'

interface Entered {
  id: Id
  status: number
  title?: string
  coverImg?: string
}

const pages: Record<number, 'Livestream' | 'LiveBack' | undefined> = {
  [liveStatuses.running]: 'Livestream',
  [liveStatuses.ended]: 'LiveBack',
}

/** The way into a live, or into what was filmed of it. An announced one can't be entered yet. */
export function useLiveEntry(read: () => Entered) {
  const pageName = computed(() => pages[read().status])
  const router = useRouter()
  return {
    pageName,
    enter() {
      const { id: liveId, title, coverImg } = read()
      if (pageName.value) void router.push({ name: pageName.value, params: { liveId }, given: { title, coverImg } })
    },
  }
}
